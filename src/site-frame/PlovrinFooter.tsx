import type { ReactNode } from 'react';
import {
  BRAND_NAME,
  BRAND_TAGLINE,
  isLocalDev,
  POSTAL_ADDRESS,
  SOCIAL_URLS,
  SUPPORT_EMAIL,
} from '../lib/build-settings';
import { BrandLink } from './BrandLink';
import { Link } from './Link';
import { COPYRIGHT_YEAR, LEGAL_DOCUMENTS } from './legal-documents';
import { InstagramGlyph, LinkedInGlyph, XGlyph } from './network-glyphs';

const NETWORKS = [
  { label: 'LinkedIn', href: SOCIAL_URLS.linkedIn, Glyph: LinkedInGlyph },
  { label: 'Instagram', href: SOCIAL_URLS.instagram, Glyph: InstagramGlyph },
  { label: 'X', href: SOCIAL_URLS.x, Glyph: XGlyph },
];
const LINK = 'inline-flex min-h-8 items-center gap-2 rounded-sm text-ink-2 transition-colors hover:text-ink';

/** The footer of the public site. Only the landing page, which holds the sections, leaves its links relative. */
export function PlovrinFooter({ productLinksAbsolute = false }: { productLinksAbsolute?: boolean }) {
  const landing = productLinksAbsolute ? '/' : '';
  const productLinks = [
    { label: 'How It Works', href: `${landing}#how-it-works` },
    { label: 'Pricing', href: `${landing}#pricing` },
    { label: 'Blog', href: '/blog' },
    { label: 'Get Started Free', href: '/login?mode=signup' },
    ...(isLocalDev ? [{ label: 'Changelog', href: '/changelog' }] : []),
  ];
  return (
    <footer id="resources" className="scroll-mt-14 border-line border-t bg-canvas text-base">
      <div className="mx-auto max-w-6xl px-4 sm:px-6">
        <div className="grid gap-x-8 gap-y-10 py-14 sm:grid-cols-2 lg:grid-cols-[2fr_1fr_1fr_1fr]">
          <div className="sm:max-lg:col-span-2">
            <BrandLink size="sm" />
            <p className="mt-2 max-w-64 text-ink-2">{BRAND_TAGLINE}</p>
            <address className="mt-4 text-ink-3 text-sm not-italic">
              {POSTAL_ADDRESS.street}
              <br />
              {POSTAL_ADDRESS.city}
            </address>
          </div>
          <Column title="Product">
            {productLinks.map(({ label, href }) => (
              <a key={label} href={href} className={LINK}>
                {label}
              </a>
            ))}
          </Column>
          <Column title="Legal">
            {LEGAL_DOCUMENTS.map(({ slug, footerLabel }) => (
              <Link key={slug} to={`/legal/${slug}`} className={LINK}>
                {footerLabel}
              </Link>
            ))}
          </Column>
          <Column title="Social">
            {NETWORKS.map(({ label, href, Glyph }) => (
              <a key={label} href={href} target="_blank" rel="noopener noreferrer" className={LINK}>
                <Glyph size={14} />
                {label}
              </a>
            ))}
          </Column>
        </div>
        <p className="border-line border-t py-6 text-ink-3 text-sm">
          {`© ${COPYRIGHT_YEAR} ${BRAND_NAME} · ${SUPPORT_EMAIL}`}
        </p>
      </div>
    </footer>
  );
}

const Column = ({ title, children }: { title: string; children: ReactNode }) => (
  <nav aria-label={title} className="flex flex-col items-start">
    <h2 className="mb-2 font-semibold text-ink">{title}</h2>
    {children}
  </nav>
);
