/*
 * Shows the closing page of a signing link once there is nothing to fill in, or not yet. The state
 * picks an icon, colours, title and text from `ENDS`, and only `signed` adds download links for
 * the finished copies. When those documents hold sensitive fields, the text changes too, because
 * the usual promise of an emailed copy would be untrue.
 */
import { holdsSensitiveFields, signerCopies } from '../../files/sensitive';
import { buttonClass } from '../../kit/Button';
import { CheckIcon, ClockIcon, DownloadIcon, XIcon } from '../../kit/icons';
import type { SigningDocument } from '../signature-records';
import type { SigningEndState } from './signing-rules';

const DONE = { Icon: CheckIcon, tone: 'bg-success-soft text-success' };
const CLOSED = { Icon: XIcon, tone: 'bg-press text-ink-2' };

/**
 * Needs an entry for each `SigningEndState`, since the screen takes its icon and texts from here
 * without a fallback. `signed` and `waiting` look alike but differ in what they promise: in
 * `waiting` others must still sign, so there is no finished copy to offer.
 */
const ENDS = {
  signed: {
    ...DONE,
    title: 'Signed',
    text: 'Your signature has been recorded. A copy of the signed document will be emailed to you.',
  },
  waiting: {
    ...DONE,
    title: "You're done",
    text: 'Your signature has been recorded. Others still have to sign. You will get the signed copy when everyone has finished.',
  },
  not_your_turn: {
    Icon: ClockIcon,
    tone: 'bg-accent-soft text-accent-ink',
    title: 'Not your turn yet',
    text: 'Someone else still needs to sign before you. You will get an email when it is your turn.',
  },
  voided: { ...CLOSED, title: 'Voided', text: 'This document was voided and can no longer be signed.' },
  declined: { ...CLOSED, title: 'Declined', text: 'You declined to sign these documents.' },
  declined_by_other: {
    ...CLOSED,
    title: 'Declined',
    text: 'Somebody declined to sign these documents, so they can no longer be signed.',
  },
};

/**
 * Takes the place of the `signed` text only; the other states keep theirs even if the documents
 * hold such numbers.
 */
const SIGNED_SENSITIVE =
  'Your signature has been recorded. The document holds a taxpayer or bank account number, so it is not attached to email: download your copy here. You will also get an email with a link back to this page.';

type EndScreenProps = { state: SigningEndState; token: string; documents: SigningDocument[] };

/**
 * A single copy gets the primary button, while two or more get secondary ones so that none stands
 * out. Each link is keyed by its `url`, which must therefore differ between copies. The heading
 * has `tabIndex={-1}` so that code can move the focus to it, though the Tab key skips it.
 */
export function EndScreen({ state, token, documents }: EndScreenProps) {
  const { Icon, tone, title, text } = ENDS[state];
  const isSigned = state === 'signed';
  const copies = isSigned ? signerCopies(token, documents) : [];
  return (
    <div className="flex flex-1 overflow-y-auto px-6 py-12">
      <div className="m-auto flex w-full max-w-md flex-col items-center text-center">
        <span className={`flex size-14 items-center justify-center rounded-full ${tone}`}>
          <Icon size={26} strokeWidth={2.25} />
        </span>
        <h1 tabIndex={-1} className="mt-5 font-semibold text-2xl outline-none">
          {title}
        </h1>
        <p className="mt-2 text-base text-ink-2">
          {isSigned && holdsSensitiveFields(documents) ? SIGNED_SENSITIVE : text}
        </p>
        <div className="mt-6 flex max-w-full flex-col gap-2">
          {copies.map(({ filename, url }) => (
            <a
              key={url}
              href={url}
              download={filename}
              className={buttonClass(copies.length > 1 ? 'secondary' : 'primary', 'lg')}
            >
              <DownloadIcon size={16} className="shrink-0" />
              <span className="truncate">{`Download ${filename}`}</span>
            </a>
          ))}
        </div>
      </div>
    </div>
  );
}
