/*
 * Draws the invitation from the current draft, with fallback wording where a name, address,
 * subject or organization is blank. Names, subject and intro are rendered as React text, which
 * escapes them. The note alone becomes HTML: it is converted once, compared with the intro to see
 * whether it adds anything, and then passed to `EmailHtmlPreview`, which filters it before it
 * enters the page.
 */
import { useLayoutEffect, useRef } from 'react';
import { FileTextIcon } from '../../kit/icons';
import { BRAND_NAME } from '../../lib/build-settings';
import { joinParts } from '../../lib/formats/names';
import { cleanHtml, dropBrokenImages, openLinksInNewTab } from '../../lib/untrusted/clean-html';
import { messagePlainText } from '../message-plain-text';
import type { RequestDocument, Routing, Signer } from '../signature-records';
import { givenName } from './draft';
import { plainTextToHtml, stripUnsafeImages } from './note-html';

type SignatureEmailPreviewProps = {
  recipients: Signer[];
  cc: string[];
  subject: string;
  /**
   * Anything but `parallel`, also no choice yet, is shown as signing in order.
   */
  routing?: Routing;
  note: string;
  /**
   * Undefined until the request is sent. The test is for undefined and not for emptiness, because
   * an empty string also means that sending is over.
   */
  signingLink?: string;
  sender: string;
  organization: string;
  documents: RequestDocument[];
};

/** The shape of the invitation. The server writes the real one. */
export function SignatureEmailPreview(props: SignatureEmailPreviewProps) {
  const { recipients, cc, subject, routing, note, signingLink, sender, organization, documents } = props;
  const [first, ...rest] = recipients;
  // The first signer has the "To" row, so only the rest are named here, and a signer without a
  // usable name still takes up a place.
  const others = rest.map((recipient) => givenName(recipient) || 'Signer');
  const shortIntro = `${sender} sent you a document to review.`;
  const intro = organization ? `${sender} at ${organization} sent you a document to review.` : shortIntro;
  const html = plainTextToHtml(note);
  // A note that is blank or merely repeats the intro is left out, so the sentence doesn't appear
  // twice. The comparison is on plain text and ignores case. `shortIntro` is tested too, as a note
  // may hold the sentence without the organization while the intro names it.
  const hasNote = !['', shortIntro, intro].some((text) => text.toLowerCase() === messagePlainText(html).toLowerCase());
  // Numbering starts at 2 because the first signer is number 1: Lee and Max after Kim read "2. Lee
  // → 3. Max".
  const inOrder = others.map((name, index) => `${index + 2}. ${name}`);

  return (
    <article
      aria-label="Email preview"
      className="mx-auto w-full max-w-160 rounded-lg border border-paper-line bg-paper text-base text-paper-ink shadow-card [overflow-wrap:anywhere]"
    >
      <div className="border-paper-line border-b p-5">
        <p className="font-medium text-paper-ink-2 text-xs">Email preview</p>
        <dl className="mt-3 grid grid-cols-[3rem_1fr] gap-y-1.5 text-sm">
          <PreviewHeaderRow label="From" value={`${sender} via ${BRAND_NAME}`} />
          <PreviewHeaderRow
            label="To"
            value={first?.name.trim() || 'First signer'}
            secondLine={first?.email.trim() || 'Add an email address'}
          />
          {others.length > 0 &&
            (routing === 'parallel' ? (
              <PreviewHeaderRow label="Also" value={joinParts(others, ', ')} />
            ) : (
              <PreviewHeaderRow label="Then" value={joinParts(inOrder, ' → ')} />
            ))}
          {cc.length > 0 && <PreviewHeaderRow label="Cc" value={cc.join(', ')} />}
        </dl>
        <h3 className="mt-4 font-semibold text-xl">{subject.trim() || 'No subject'}</h3>
      </div>
      <div className="grid gap-4 p-5">
        <p>{intro}</p>
        {hasNote && <EmailHtmlPreview html={html} />}
        <div>
          <span className="inline-flex h-10 items-center rounded-md bg-accent px-4 font-medium text-on-accent">
            Open the document
          </span>
          {signingLink === undefined && (
            <p className="mt-2 text-paper-ink-2 text-xs">The real link is filled in when you send.</p>
          )}
        </div>
        {documents.length > 0 && (
          <ul className="grid gap-1.5 text-sm">
            {documents.map(({ id, filename }) => (
              <li key={id} className="flex gap-2">
                <FileTextIcon size={16} className="mt-0.5 shrink-0 text-paper-ink-2" />
                {filename}
              </li>
            ))}
          </ul>
        )}
        <p className="text-paper-ink-2 text-xs">
          {organization && `Sent by ${organization}. `}Replies go to {sender}.
        </p>
      </div>
      <div className="border-paper-line border-t px-5 py-4 text-center text-xs">
        <p className="font-semibold text-sm">{BRAND_NAME}</p>
        <p className="text-paper-ink-2">Powered by {BRAND_NAME}</p>
      </div>
    </article>
  );
}

/**
 * Returns a fragment, so that `dt` and `dd` become direct children of the two-column grid; a
 * wrapper would put both into one cell.
 */
const PreviewHeaderRow = ({ label, value, secondLine }: { label: string; value: string; secondLine?: string }) => (
  <>
    <dt className="text-paper-ink-2">{label}</dt>
    <dd>
      {value}
      {secondLine && <span className="block text-paper-ink-2 text-xs">{secondLine}</span>}
    </dd>
  </>
);

/**
 * The `div` has no React children, so React doesn't touch the nodes that the effect writes into
 * it.
 */
function EmailHtmlPreview({ html }: { html: string }) {
  const block = useRef<HTMLDivElement>(null);
  // A layout effect runs before the browser paints, so the note isn't seen missing for a frame.
  useLayoutEffect(() => {
    if (!block.current) return;
    // Filtering has to come before the assignment, since images start to load as soon as the
    // markup is parsed. The two calls below work on the resulting elements, so they come after it,
    // and must run again whenever the markup is replaced.
    block.current.innerHTML = cleanHtml(stripUnsafeImages(html));
    dropBrokenImages(block.current);
    openLinksInNewTab(block.current);
  }, [html]);
  return (
    <div
      ref={block}
      className="overflow-x-auto *:not-first:mt-2 [&_:is(ul,ol)]:pl-5 [&_a]:underline [&_ol]:list-decimal [&_ul]:list-disc"
    />
  );
}
