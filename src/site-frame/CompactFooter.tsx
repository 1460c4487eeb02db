import { PlovrinLogo } from '../kit/PlovrinLogo';
import { BRAND_NAME, SUPPORT_EMAIL } from '../lib/build-settings';
import { NewTabLink } from './Link';
import { COPYRIGHT_YEAR, LEGAL_DOCUMENTS, type LegalSlug } from './legal-documents';

const SHORT_LABELS: Partial<Record<LegalSlug, string>> = { terms: 'Terms', privacy: 'Privacy' };
const LINK = 'inline-flex min-h-8 items-center gap-2 rounded-sm transition-colors hover:text-ink';

/** The one-line footer of the pages that are opened from a link. `purpose` says what the page is for. */
export const CompactFooter = ({ purpose }: { purpose: string }) => (
  <footer className="flex shrink-0 flex-wrap items-center justify-between gap-x-6 border-line border-t bg-panel px-4 pt-1.5 pb-[max(0.375rem,env(safe-area-inset-bottom))] text-ink-3 text-xs sm:px-6">
    <NewTabLink to="/" className={LINK}>
      <PlovrinLogo size="sm" alt="" className="size-5" />
      {`${BRAND_NAME} © ${COPYRIGHT_YEAR} · ${purpose}`}
    </NewTabLink>
    <nav aria-label="Legal" className="flex gap-5">
      {LEGAL_DOCUMENTS.filter(({ slug }) => slug in SHORT_LABELS).map(({ slug }) => (
        <NewTabLink key={slug} to={`/legal/${slug}`} className={LINK}>
          {SHORT_LABELS[slug]}
        </NewTabLink>
      ))}
      <a href={`mailto:${SUPPORT_EMAIL}`} className={LINK}>
        Support
      </a>
    </nav>
  </footer>
);
