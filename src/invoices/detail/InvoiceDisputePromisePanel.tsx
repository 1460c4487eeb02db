import type { FormEvent } from 'react';
import { LinkButton, SubmitButton } from '../../kit/Button';
import { DateField } from '../../kit/fields/DateField';
import { FormError, fieldClass } from '../../kit/fields/Field';
import { Note } from '../../kit/Note';
import { useSaving } from '../../kit/use-saving';
import { useTyped } from '../../kit/use-typed';
import { fullDayLabel } from '../../state/day-labels';
import { liveId } from '../../state/ids';
import type { InvoiceRecord } from '../invoice-record';
import { clearPromise, recordDispute, recordPromise, resolveDispute } from './detail-api';
import { type Detail, ensureShown } from './invoice-actions';

const FORMS = {
  dispute: {
    link: 'Record dispute',
    placeholder: 'What the customer disputes (optional)',
    save: 'Save dispute',
    sees: ({ disputed_at, dispute_note }: InvoiceRecord) => [disputed_at, dispute_note],
  },
  promise: {
    link: 'Record promise to pay',
    placeholder: 'Note (optional)',
    save: 'Save promise',
    sees: ({ promise_to_pay_on, promise_note }: InvoiceRecord) => [promise_to_pay_on, promise_note],
  },
};
type Form = keyof typeof FORMS;

const withNote = (text: string, note?: string | null) => (note ? `${text}: ${note}` : text);

/** `opened` is the invoice as it stood when the form was opened. */
type Typed = { form: Form | null; note: string; day: string; opened: InvoiceRecord };
const closedAt = (invoice: InvoiceRecord): Typed => ({ form: null, note: '', day: '', opened: invoice });

/** Notes that the customer disputes an open invoice or has promised to pay it, and clears either again. */
export function InvoiceDisputePromisePanel({ detail }: { detail: Detail }) {
  const { invoice, getToken } = detail;
  const { id, disputed_at, promise_to_pay_on } = invoice;
  const [{ form, note, day, opened }, setTyped] = useTyped(
    `dispute or promise of invoice ${liveId(id)}`,
    closedAt(invoice),
    (typed) => typed.note + typed.day !== '',
  );
  const changeTyped = (changes: Partial<Typed>) => setTyped((now) => ({ ...now, ...changes }));
  const { busy, error, setError, save } = useSaving();
  const disabled = busy || detail.saving.busy;

  /** A colleague may have noted something else meanwhile, which the first press then shows. */
  const saveStep = (kind: Form, shown: InvoiceRecord, request: () => Promise<InvoiceRecord>, notice: string) =>
    save(async () => {
      const show = (now: InvoiceRecord) => {
        changeTyped({ opened: now });
        detail.show(now);
      };
      await ensureShown({ ...detail, invoice: shown, show }, FORMS[kind].sees);
      detail.show(await request());
      detail.onChanged();
      detail.onToast(notice);
      setTyped(closedAt(invoice));
    });

  function submit(event: FormEvent) {
    event.preventDefault();
    if (form === 'dispute') {
      void saveStep('dispute', opened, () => recordDispute(id, note.trim(), getToken), 'Dispute recorded');
    } else {
      void saveStep('promise', opened, () => recordPromise(id, day, note.trim(), getToken), 'Promise recorded');
    }
  }

  const formLink = (to: Form) => (
    <LinkButton
      className="min-h-6 max-md:tap"
      disabled={disabled}
      aria-expanded={form === to}
      onClick={() => {
        setTyped({ ...closedAt(invoice), form: form === to ? null : to });
        setError(null);
      }}
    >
      {FORMS[to].link}
    </LinkButton>
  );
  const undoLink = (kind: Form, label: string, request: typeof clearPromise, notice: string) => (
    <LinkButton
      className="block min-h-6 text-xs"
      disabled={disabled}
      onClick={() => saveStep(kind, invoice, () => request(id, getToken), notice)}
    >
      {label}
    </LinkButton>
  );

  return (
    <>
      {disputed_at && (
        <Note tone="warning">
          {withNote(`Disputed since ${fullDayLabel(disputed_at)}`, invoice.dispute_note)}
          {undoLink('dispute', 'Resolve dispute', resolveDispute, 'Dispute resolved')}
        </Note>
      )}
      {promise_to_pay_on && (
        <Note>
          {withNote(`Promised to pay by ${fullDayLabel(promise_to_pay_on)}`, invoice.promise_note)}
          {undoLink('promise', 'Clear promise', clearPromise, 'Promise cleared')}
        </Note>
      )}
      <div className="flex flex-wrap gap-x-4 text-xs empty:hidden">
        {!disputed_at && formLink('dispute')}
        {!promise_to_pay_on && formLink('promise')}
      </div>
      {form && (
        <form className="grid gap-2 rounded-md bg-sunken p-3" onSubmit={submit}>
          {form === 'promise' && (
            <DateField label="Promised by" disabled={disabled} value={day} onChange={(day) => changeTyped({ day })} />
          )}
          <input
            aria-label={FORMS[form].placeholder}
            placeholder={FORMS[form].placeholder}
            className={fieldClass}
            disabled={disabled}
            value={note}
            onChange={(event) => changeTyped({ note: event.target.value })}
          />
          <SubmitButton busy={busy} disabled={disabled || (form === 'promise' && !day)}>
            {busy ? 'Saving…' : FORMS[form].save}
          </SubmitButton>
        </form>
      )}
      <FormError>{error}</FormError>
    </>
  );
}
