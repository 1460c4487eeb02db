import { useState } from 'react';
import { flushSync } from 'react-dom';
import { ReadFromEmailButton } from '../../connections/ReadFromEmailButton';
import { extractContractFile, extractContractText } from '../../contracts/contract-api';
import type { ProposedInvoice } from '../../contracts/contract-draft';
import { CONTRACT_FILE_ACCEPT, contractFileTypeError } from '../../contracts/contract-files';
import { ExtractPanel } from '../../contracts/ExtractPanel';
import { FileButton } from '../../files/FileButton';
import { buttonClass, SecondaryButton } from '../../kit/Button';
import { SegmentedControl } from '../../kit/fields/choices';
import { FormError } from '../../kit/fields/Field';
import { TickBox } from '../../kit/fields/TickBox';
import { UploadCloudIcon } from '../../kit/icons';
import { Note } from '../../kit/Note';
import { focusTrail, returnFocus } from '../../kit/pop-ups/layers';
import { useIsMounted } from '../../kit/use-saving';
import { isApiConfigured } from '../../lib/build-settings';
import { joinParts } from '../../lib/formats/names';
import { pluralize } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { formatInvoiceMoney } from '../../state/currencies';
import { liveNumber } from '../../state/ids';
import { listInvoices } from '../invoice-list';
import type { Editor } from './editor';
import { extractInvoiceFromDocument } from './editor-api';
import { applyContractDraft, applyExtraction, asWritten, repeatInvoice } from './reading-rules';
import { createDraftsFromContract } from './save-live';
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

/** What is being read at the moment. */
export type Reading = { label: string; fileName?: string };
type Contract = { name: string; text: string; proposals: ProposedInvoice[] };

type ReadingSectionProps = { editor: Editor; onReading: (reading: Reading | null) => void };

/** Fills a new invoice from a document, a contract or the customer's last invoice. */
export function ReadingSection({ editor, onReading }: ReadingSectionProps) {
  const { getToken, form, settings } = editor;
  const isMounted = useIsMounted();
  const [mode, setMode] = useState<Mode>('single');
  const [errors, setErrors] = useState<Partial<Record<Mode, string | null>>>({});
  const [isReceipt, setIsReceipt] = useState(false);
  const [contract, setContract] = useState<Contract | null>(null);
  const [selected, setSelected] = useState<ProposedInvoice[]>([]);
  const [language, onLanguageChange] = useState('');
  const [pasteOpen, onPasteOpenChange] = useState(false);
  const [pasteText, onPasteTextChange] = useState('');
  const isSingle = mode === 'single';
  const setError = (error: string | null) => setErrors((now) => ({ ...now, [mode]: error }));
  const untick = (proposal: ProposedInvoice) => setSelected((now) => now.filter((one) => one !== proposal));

  async function readDocument(source: File | string, token: TokenGetter) {
    setIsReceipt(false);
    const reading = await extractInvoiceFromDocument(source, language, token);
    if (reading.document_kind === 'receipt') setIsReceipt(true);
    else if (isMounted.current) applyExtraction(editor, reading, source instanceof File ? source : undefined);
  }
  async function readContract(given: File | string, token: TokenGetter) {
    const source = given instanceof File && /\.txt$/i.test(given.name) ? await given.text() : given;
    const isText = typeof source === 'string';
    const draft = asWritten(
      await (isText ? extractContractText(source, token, language) : extractContractFile(source, token, language)),
    );
    const name = given instanceof File ? given.name : 'Pasted text';
    setContract({ name, text: isText ? source : '', proposals: draft.proposedInvoices });
    setSelected(draft.proposedInvoices);
    applyContractDraft(editor, draft, isText ? undefined : source);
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
    void (isSingle ? readDocument : readContract)(source, getToken)
      .catch((failure) => setError(describeApiError(failure)))
      .then(() => {
        flushSync(() => onReading(null));
        if (isMounted.current) returnFocus(pressed);
      });
  }

  function repeatLastInvoice() {
    if (!isApiConfigured) return repeatFromLedger(editor);
    if (!settings.hasServerCustomer) return editor.setError('Choose the customer first.');
    if (!getToken) return;
    // The dialog is busy meanwhile, so that the lines can't arrive after another customer was chosen.
    editor.save(async () => {
      const invoices = await listInvoices(getToken, { companyId: liveNumber(form.companyId) });
      const last = invoices.find(({ lines }) => lines?.length);
      if (last) repeatInvoice(editor, last);
      else editor.setError('This customer has no earlier invoice to repeat.');
    });
  }
  function createDrafts({ proposals, ...source }: Contract) {
    const chosen = proposals.filter((proposal) => selected.includes(proposal));
    if (settings.hasServerCustomer) createDraftsFromContract(editor, chosen, untick);
    else saveSimulatedDrafts(editor, chosen, source);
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
        <ReadFromEmailButton getToken={getToken} onFiles={([file]) => read(file)} />
        {isSingle && <SecondaryButton onClick={repeatLastInvoice}>Repeat last</SecondaryButton>}
        {!isSingle && contract && <span className="min-w-0 truncate text-ink-2 text-xs">{contract.name}</span>}
      </div>
      <ExtractPanel
        {...{ language, onLanguageChange, pasteOpen, onPasteOpenChange, pasteText, onPasteTextChange }}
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
      {!isSingle && contract && contract.proposals.length > 0 && (
        <>
          <ul aria-label="Proposed invoices" className="divide-y divide-line rounded-lg border border-line">
            {contract.proposals.map((proposal) => (
              <ProposalRow
                key={proposal.id}
                proposal={proposal}
                currency={form.currency}
                isTicked={selected.includes(proposal)}
                onTick={(isTicked) => (isTicked ? setSelected([...selected, proposal]) : untick(proposal))}
              />
            ))}
          </ul>
          <SecondaryButton
            className="justify-self-end"
            disabled={!form.companyId || selected.length === 0 || settings.isGated}
            onClick={() => createDrafts(contract)}
          >
            Create {pluralize(selected.length, 'draft')}
          </SecondaryButton>
        </>
      )}
    </section>
  );
}

type ProposalRowProps = {
  proposal: ProposedInvoice;
  currency: string;
  isTicked: boolean;
  onTick: (isTicked: boolean) => void;
};

const ProposalRow = ({ proposal: { label, terms, dueHint, amount }, currency, isTicked, onTick }: ProposalRowProps) => (
  <li>
    <label className="flex min-h-11 items-center gap-3 px-3 py-1.5">
      <TickBox checked={isTicked} onChange={onTick} />
      <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">
        <span className="font-medium">{label}</span>
        <span className="block text-ink-2 text-xs">{joinParts([terms, dueHint === terms ? '' : dueHint])}</span>
      </span>
      <span className="figures font-medium">{formatInvoiceMoney(amount, currency)}</span>
    </label>
  </li>
);
