import { buttonClass } from '../../kit/Button';
import { BrandLink } from '../../site-frame/BrandLink';
import { Link } from '../../site-frame/Link';
import { PlovrinFooter } from '../../site-frame/PlovrinFooter';
import { Blocks } from '../blog/Blocks';
import type { BlogPost } from '../blog/blog-post';
import type { LegalDocument } from './legal-document';

/** A legal document under a header that knows nothing of the sign-in. `guide` is an article to show below it. */
export const LegalPage = ({ legal, guide }: { legal: LegalDocument; guide?: BlogPost }) => (
  <div className="bg-panel">
    <header className="sticky top-0 z-header h-14 border-line border-b bg-panel">
      <div className="mx-auto flex h-full max-w-6xl items-center justify-between px-4 sm:px-6">
        <BrandLink />
        <nav aria-label="Site" className="flex items-center gap-5">
          <Link to="/" className="rounded-sm text-base text-ink-2 transition-colors hover:text-ink max-sm:hidden">
            Home
          </Link>
          <Link to="/app/" className={buttonClass('primary', 'md', 'tap w-22')}>
            Open app
          </Link>
        </nav>
      </div>
    </header>
    <main className="mx-auto max-w-3xl px-4 pt-12 pb-20 sm:px-6">
      <article className="space-y-10">
        <header className="border-line border-b pb-8">
          <p className="caps text-accent-ink">Legal</p>
          <h1 className="mt-3 font-semibold text-2xl text-ink sm:text-3xl">{legal.title}</h1>
          <p className="mt-3 text-base text-ink-3">
            <span className="inline-block">{`Effective Date: ${legal.effectiveDate} ·`}</span>{' '}
            <span className="inline-block">{`Last Updated: ${legal.lastUpdated}`}</span>
          </p>
        </header>
        {legal.sections.map(({ heading, blocks }) => (
          <section key={heading ?? ''}>
            {heading && <h2 className="mb-3 font-semibold text-ink text-xl">{heading}</h2>}
            <Blocks blocks={blocks} />
          </section>
        ))}
      </article>
      {guide && (
        <section id="questions" className="mt-16 scroll-mt-20 border-line border-t pt-12">
          <p className="caps text-accent-ink">Guide</p>
          <h2 className="mt-3 font-semibold text-2xl text-ink sm:text-3xl">{guide.title}</h2>
          <p className="mt-3 mb-8 text-base text-ink-3">{`Reviewed ${guide.reviewed}`}</p>
          <Blocks blocks={guide.blocks} />
        </section>
      )}
    </main>
    <PlovrinFooter productLinksAbsolute />
  </div>
);
