import { Suspense, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { FormError } from '../kit/fields/Field';
import { useSaving } from '../kit/use-saving';
import { BillLinkForm } from './BillLinkForm';
import { removeBillDraft } from './bill-draft';
import type { BillLinkState, OpenedBillLink } from './bill-link';
import type { BillSubmitResult } from './bill-link-api';
import { SentBill } from './late-parts';
import type { BillAction } from './use-bill-form';

type Heading = { title: string; line?: string };

function closedHeading({ cancelled, expired, submitted, organization_name: name }: BillLinkState): Heading | undefined {
  if (submitted) return undefined;
  if (cancelled) {
    return {
      title: 'This bill request was cancelled',
      line: `${name || 'The organization'} no longer needs a bill through this link. Ask them for a new one if you still need to send a bill.`,
    };
  }
  if (expired) return { title: 'This link has expired', line: `Ask ${name || 'the organization'} to send a new one.` };
}

function openHeading(link: BillLinkState, isLogging: boolean): Heading {
  const { supplier_name: vendor, number, purpose } = link;
  const name = link.organization_name || 'the organization';
  if (link.revising) {
    return {
      title: `Revise bill for ${name}`,
      line: `They asked for changes${number ? ` on ${number}` : ''}. Update the details and send again.`,
    };
  }
  if (isLogging) {
    return {
      title: vendor ? `Log a bill · ${vendor}` : 'Log a bill',
      line: 'Attach or enter the invoice lines. Payment details are optional — Finance can still pay after approval.',
    };
  }
  return { title: `Send a bill to ${name}`, line: purpose && `They asked for: ${purpose}` };
}

type BillLinkBodyProps = { token: string; opened: OpenedBillLink; isLogging: boolean };

/** The content of the card once the link has been read: the form, then what follows the sending. */
export function BillLinkBody({ token, opened, isLogging }: BillLinkBodyProps) {
  const [link, setLink] = useState(opened.link);
  const saving = useSaving<BillAction>();
  const [result, setResult] = useState<BillSubmitResult & { typedName: string }>();
  const heading = useRef<HTMLHeadingElement>(null);
  const closed = closedHeading(link);
  const { title, line } = closed ?? openHeading(link, isLogging);
  const isSent = result !== undefined || link.submitted;
  // Also where the bill turns out to have arrived earlier: the old lines would come back when it is to be revised.
  useEffect(() => {
    if (isSent) removeBillDraft(token);
  }, [isSent, token]);

  /** The focused button goes away with its step, so the next step starts at the heading. */
  const startAtTop = () => {
    heading.current?.focus({ preventScroll: true });
    window.scrollTo(0, 0);
  };
  /** Clears the line first, so that the same refusal twice is announced and scrolled into sight twice. */
  const refuse = (text: string | null) => {
    flushSync(() => saving.setError(null));
    saving.setError(text);
  };

  return (
    <>
      <h1 ref={heading} tabIndex={-1} className="font-semibold text-xl outline-none">
        {title}
      </h1>
      {line && <p className="mt-1 text-base text-ink-2">{line}</p>}
      {!closed && isSent && (
        <Suspense>
          <SentBill
            token={token}
            link={link}
            result={result}
            isLogging={isLogging}
            saving={saving}
            refuse={refuse}
            onFinished={startAtTop}
          />
        </Suspense>
      )}
      {!closed && !isSent && (
        <BillLinkForm
          token={token}
          opened={opened}
          isLogging={isLogging}
          saving={saving}
          refuse={refuse}
          onSent={(answer, typedName) => {
            setResult({ ...answer, typedName });
            startAtTop();
          }}
          onSentEarlier={setLink}
        />
      )}
      {saving.error && <ErrorLine text={saving.error} />}
    </>
  );
}

/** The line stands at the end of a long page, so it scrolls itself into sight. */
function ErrorLine({ text }: { text: string }) {
  const line = useRef<HTMLDivElement>(null);
  useEffect(() => void line.current?.scrollIntoView({ block: 'nearest' }), []);
  return (
    <div ref={line} className="mt-4 scroll-mb-6">
      <FormError>{text}</FormError>
    </div>
  );
}
