import { useState } from 'react';
import { flushSync } from 'react-dom';
import { ReadFromEmailButton } from '../../connections/ReadFromEmailButton';
import { extractContractFile, extractContractText } from '../../contracts/contract-api';
import { CONTRACT_FILE_ACCEPT, contractFileTypeError } from '../../contracts/contract-files';
import { ExtractPanel } from '../../contracts/ExtractPanel';
import { FileButton } from '../../files/FileButton';
import { buttonClass, SecondaryButton } from '../../kit/Button';
import { SegmentedControl } from '../../kit/fields/choices';
import { FormError } from '../../kit/fields/Field';
import { TickBox } from '../../kit/fields/TickBox';
import { UploadCloudIcon } from '../../kit/icons';
import { Note } from '../../kit/Note';
import { askConfirm } from '../../kit/pop-ups/ask';
import { focusTrail, returnFocus } from '../../kit/pop-ups/layers';
import { useIsMounted } from '../../kit/use-saving';
import { isApiConfigured } from '../../lib/build-settings';
import { joinParts } from '../../lib/formats/names';
import { pluralize } from '../../lib/formats/plural';
import { textIn } from '../../lib/formats/text-file';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { formatInvoiceMoney } from '../../state/currencies';
import { liveNumber } from '../../state/ids';
import type { InvoiceLine } from '../../state/ledger';
import { listInvoices } from '../invoice-list';
import { invoiceLinesToApi, isFilled } from '../invoice-payload';
import type { Editor } from './editor';
import { extractInvoiceFromDocument } from './editor-api';
import { invoiceTotals } from './lines/invoice-lines';
import { applyContractDraft, applyExtraction, asWritten, copyInvoice, lastInvoice } from './reading-rules';
import type { Payment } from './readings';
import { contentsOf, createDraftsFromContract } from './save-drafts';
import { NO_CUSTOMER_TO_REPEAT } from './save-live';
import { repeatFromLedger, saveSimulatedDrafts } from './save-simulated';

type Mode = 'single' | 'contract';
const MODES = [
  { id: 'single', label: 'One invoice' },
  { id: 'contract', label: 'From contract' },
] as const;
const NEEDS_SESSION = {
  single: 'Reading a document needs a signed-in session with the API.',
  contract: 'Reading a contract needs a signed-in session with the API.',
};

const REPLACE_ITEMS = {
  title: 'Replace the items?',
  message: 'The items of the last invoice take the place of yours.',
  confirmLabel: 'Replace items',
};

/** What is being read at the moment. */
export type ReadingProgress = { label: string; fileName?: string };

type ReadingSectionProps = {
  editor: Editor;
  lines: InvoiceLine[];
  onReading: (progress: ReadingProgress | null) => void;
};

/** Fills a new invoice from a document, a contract or the customer's last invoice. */
export function ReadingSection({ editor, lines, onReading }: ReadingSectionProps) {
  const { getToken, form, settings } = editor;
  const { plan } = editor.reading ?? {};
  const ticked = plan?.payments.filter(({ isTicked }) => isTicked) ?? [];
  const isMounted = useIsMounted();
  const [mode, setMode] = useState<Mode>('single');
  const [errors, setErrors] = useState<Partial<Record<Mode, string | null>>>({});
  const [isReceipt, setIsReceipt] = useState(false);
  const [language, onLanguageChange] = useState('');
  const [pasteOpen, onPasteOpenChange] = useState(false);
  const [pasteText, onPasteTextChange] = useState('');
  const isSingle = mode === 'single';
  const setError = (error: string | null) => setErrors((now) => ({ ...now, [mode]: error }));

  async function readDocument(source: File | string, token: TokenGetter) {
    setIsReceipt(false);
    const reading = await extractInvoiceFromDocument(source, language, token);
    if (reading.document_kind === 'receipt') setIsReceipt(true);
    else if (isMounted.current) applyExtraction(editor, reading, source instanceof File ? source : undefined);
  }
  async function readContract(given: File | string, token: TokenGetter) {
    const name = given instanceof File ? given.name : 'Pasted text';
    const source = given instanceof File && /\.txt$/i.test(given.name) ? await textIn(given) : given;
    if (typeof source === 'string') {
      const draft = asWritten(await extractContractText(source, token, language));
      if (isMounted.current) applyContractDraft(editor, draft, { name, text: source });
    } else {
      const draft = asWritten(await extractContractFile(source, token, language));
      if (isMounted.current) applyContractDraft(editor, draft, { name, text: '' }, source);
    }
  }
  function read(source?: File | string) {
    if (!source) return;
    const file = source instanceof File ? source : undefined;
    const refusal = file && !isSingle ? contractFileTypeError(file) : null;
    if (refusal || !getToken) return setError(refusal ?? NEEDS_SESSION[mode]);
    setError(null);
    // The form is hidden during a reading, and the pressed button loses the focus with it.
    const pressed = focusTrail();
    onReading({ label: isSingle ? 'Reading document…' : 'Reading contract…', fileName: file?.name });
    const readSource = isSingle ? readDocument : readContract;
    void readSource(source, getToken)
      .catch((failure) => setError(describeApiError(failure)))
      .then(() => {
        flushSync(() => onReading(null));
        if (isMounted.current) returnFocus(pressed);
      });
  }

  async function repeatLastInvoice() {
    if (isApiConfigured && !settings.hasServerCustomer) return editor.setError(NO_CUSTOMER_TO_REPEAT);
    const isOwnWork = lines.some(isFilled) && lines !== editor.reading?.lines.values.lines;
    if (isOwnWork && !(await askConfirm(REPLACE_ITEMS))) return;
    if (!isApiConfigured) return repeatFromLedger(editor);
    if (!getToken) return;
    // The dialog is busy meanwhile, so that the lines can't arrive after another customer was chosen.
    editor.save(async () => {
      const invoices = await listInvoices(getToken, { companyId: liveNumber(form.companyId) });
      const last = lastInvoice(invoices.filter(({ id }) => id !== editor.invoiceId));
      if (last) copyInvoice(editor, last);
      else editor.setError('This customer has no earlier invoice to repeat.');
    });
  }
  function createDrafts() {
    if (settings.hasServerCustomer) createDraftsFromContract(editor, ticked, lines);
    else saveSimulatedDrafts(editor, ticked, lines);
  }

  return (
    <section aria-label="Extract with AI" className="grid grid-cols-1 gap-3">
      <div>
        <h3 className="font-semibold text-base">Extract with AI</h3>
        <p className="mt-1 text-ink-2 text-xs">
          Upload a PDF, Word (.docx), image, or Excel file. We’ll fill the invoice fields below.
        </p>
      </div>
      <div className="flex flex-wrap items-center gap-2">
        <SegmentedControl options={MODES} value={mode} onChange={setMode} />
        <FileButton
          label="Upload"
          accept={isSingle ? `${CONTRACT_FILE_ACCEPT},.png,.jpg,.jpeg,image/png,image/jpeg` : CONTRACT_FILE_ACCEPT}
          onFiles={([file]) => read(file)}
        >
          <UploadCloudIcon size={14} />
          Upload
        </FileButton>
        <ReadFromEmailButton readsOne getToken={getToken} onFiles={([file]) => read(file)} />
        {isSingle && <SecondaryButton onClick={repeatLastInvoice}>Repeat last</SecondaryButton>}
        {!isSingle && plan && <span className="min-w-0 truncate text-ink-2 text-xs">{plan.name}</span>}
      </div>
      <ExtractPanel
        language={language}
        onLanguageChange={onLanguageChange}
        pasteOpen={pasteOpen}
        onPasteOpenChange={onPasteOpenChange}
        pasteText={pasteText}
        onPasteTextChange={onPasteTextChange}
        pasteHint={isSingle ? 'Paste an email, PO, or invoice notes.' : 'Paste a contract or SOW.'}
        onExtractPaste={() => read(pasteText.trim())}
      />
      <FormError>{errors[mode]}</FormError>
      {isSingle && isReceipt && (
        <Note tone="warning">
          This looks like a receipt: money already paid, not something to bill a customer. To get reimbursed, put it on
          an expense report.
          <a href="/app/money?new=expense" className={buttonClass('secondary', 'sm', 'ml-2')}>
            New expense report
          </a>
        </Note>
      )}
      {!isSingle && plan && plan.payments.length > 0 && (
        <>
          <ul aria-label="Proposed invoices" className="divide-y divide-line rounded-lg border border-line">
            {plan.payments.map((payment) => (
              <PaymentRow
                key={payment.id}
                payment={payment}
                contents={contentsOf(editor, payment, lines)}
                currency={form.currency}
                onTick={(isTicked) => editor.markPayment(payment.id, { isTicked })}
              />
            ))}
          </ul>
          <SecondaryButton
            className="justify-self-end"
            disabled={!form.companyId || ticked.length === 0 || settings.isGated}
            onClick={createDrafts}
          >
            Create {pluralize(ticked.length, 'draft')}
          </SecondaryButton>
        </>
      )}
    </section>
  );
}

type PaymentRowProps = {
  payment: Payment;
  /** What its draft is going to bill. */
  contents: ReturnType<typeof contentsOf>;
  currency: string;
  onTick: (isTicked: boolean) => void;
};

function PaymentRow({ payment, contents, currency, onTick }: PaymentRowProps) {
  const { label, dueHint, isTicked, hasDraft } = payment;
  const { lines, terms } = contents;
  const { total } = invoiceTotals(invoiceLinesToApi(lines, true, 0), 0);
  return (
    <li>
      <label className="flex min-h-11 items-center gap-3 px-3 py-1.5">
        <TickBox checked={isTicked} disabled={hasDraft} onChange={onTick} />
        <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">
          <span className="font-medium">{label}</span>
          <span className="block text-ink-2 text-xs">
            {hasDraft ? 'Draft created' : joinParts([terms, dueHint === terms ? '' : dueHint])}
          </span>
        </span>
        <span className="figures font-medium">{formatInvoiceMoney(total, currency)}</span>
      </label>
    </li>
  );
}
