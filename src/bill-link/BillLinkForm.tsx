import { type FormEvent, Suspense, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { SubmitButton } from '../kit/Button';
import type { Saving } from '../kit/use-saving';
import type { AddressKind } from '../records/address/address-fields';
import { billSubmitBody, firstObstacle } from './bill-form';
import type { BillLinkState, OpenedBillLink } from './bill-link';
import type { BillSubmitResult } from './bill-link-api';
import { DetailsBox, TermsBox } from './details-boxes';
import { AddressDialog, ConnectStripePrompt, fetchLateParts, loadBillLinkApi, startCatchingFocus } from './late-parts';
import { FilesBox, LinesBox } from './lines-boxes';
import { PaymentBox } from './PaymentBox';
import { type BillAction, useBillForm } from './use-bill-form';

type BillLinkFormProps = {
  token: string;
  opened: OpenedBillLink;
  isLogging: boolean;
  saving: Saving<BillAction>;
  /** Puts a text on the page's error line, or clears it. */
  refuse: (text: string | null) => void;
  onSent: (result: BillSubmitResult, typedName: string) => void;
  /** Called when the link turns out to have its bill already: from an earlier try, or from another tab. */
  onSentEarlier: (link: BillLinkState) => void;
};

export function BillLinkForm({ token, opened, isLogging, saving, refuse, ...props }: BillLinkFormProps) {
  const { link } = opened;
  const { run, ...fields } = useBillForm(token, opened, saving, props.onSentEarlier);
  const editor = { ...fields, link, isLogging, running: saving.busyWith };
  const { form, change, connectBank } = editor;
  const [dialog, setDialog] = useState<AddressKind | 'stripe'>();
  const achDetails = useRef<HTMLTextAreaElement>(null);
  const close = () => setDialog(undefined);
  const sendLabel = isLogging ? 'Submit bill' : 'Send bill';

  // The rest of the page's code is fetched by the first touch of the form: long before it is needed, and after the first view.
  useEffect(() => {
    let catching: Promise<() => void> | undefined;
    const start = () => {
      fetchLateParts();
      catching = startCatchingFocus();
    };
    window.addEventListener('focusin', start, { once: true });
    return () => {
      window.removeEventListener('focusin', start);
      void catching?.then((stop) => stop());
    };
  }, []);

  function sendBill(event: FormEvent) {
    event.preventDefault();
    if (saving.busy) return;
    const obstacle = firstObstacle(form, isLogging, link.payouts_ready);
    if (obstacle) {
      refuse(obstacle.text ?? null);
      if (obstacle.mendIn === 'ach') achDetails.current?.focus();
      else setDialog(obstacle.mendIn);
      return;
    }
    void run(async () => {
      const { submitBillLink } = await loadBillLinkApi();
      const result = await submitBillLink(token, billSubmitBody(form, link));
      props.onSent(result, form.contactName.trim());
    }, 'sending');
  }

  function chooseDirectAch() {
    flushSync(() => {
      close();
      change({ payHow: 'direct_ach' });
    });
    // The closing dialog hands the focus back to the send button first.
    requestAnimationFrame(() => achDetails.current?.focus());
  }

  return (
    <>
      <form noValidate onSubmit={sendBill} className="mt-6 grid grid-cols-1 gap-6">
        <DetailsBox {...editor} onAddress={setDialog} />
        <TermsBox {...editor} />
        <LinesBox {...editor} />
        <FilesBox {...editor} />
        <PaymentBox {...editor} achRef={achDetails} />
        <SubmitButton size="lg" className="max-sm:h-11" busy={saving.busyWith === 'sending'} disabled={saving.busy}>
          {link.revising ? 'Send revised bill' : sendLabel}
        </SubmitButton>
      </form>
      {/* The dialogs stand outside the form: React would hand their submit event on to it, and send the bill. */}
      <Suspense>
        {dialog === 'stripe' ? (
          <ConnectStripePrompt
            organizationName={link.organization_name}
            started={link.bank_connected}
            onClose={close}
            onUseDirectAch={chooseDirectAch}
            onAddBank={() => {
              close();
              void connectBank(false);
            }}
          />
        ) : (
          dialog && (
            <AddressDialog
              kind={dialog}
              isLogging={isLogging}
              value={form[dialog]}
              onClose={close}
              onSave={(address) => {
                change({ [dialog]: address });
                saving.setError(null);
                close();
              }}
            />
          )
        )}
      </Suspense>
    </>
  );
}
