import { useId, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { listCompanies } from '../../companies/company-list';
import { attachDocument } from '../../files/file-api';
import { invoiceRowFromApi, listInvoices } from '../../invoices/invoice-list';
import type { InvoiceRecord } from '../../invoices/invoice-record';
import { LinkButton } from '../../kit/Button';
import { AppSelect, type SelectOption } from '../../kit/fields/AppSelect';
import { SegmentedControl } from '../../kit/fields/choices';
import { Captioned, FormError } from '../../kit/fields/Field';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { joinParts } from '../../lib/formats/names';
import type { TokenGetter } from '../../lib/requests/api';
import { formatMoney } from '../../state/currencies';
import { listWorks } from '../../work/work-list';

const KINDS = [
  { id: 'company', label: 'Client' },
  { id: 'invoice', label: 'Invoice' },
  { id: 'work', label: 'Project' },
] as const;
type Kind = (typeof KINDS)[number]['id'];

const CAPTIONS = { company: 'Company', invoice: 'Invoice', work: 'Project' };

type ConnectDocumentsDialogProps = {
  fileIds: number[];
  onClose: () => void;
  /** `onDone` and `onPartial` are called even if the dialog was closed while the documents were being linked. */
  onDone: () => void;
  /** Called after a failure with the ids that are not linked yet, the failed one first. */
  onPartial?: (remaining: number[]) => void;
};

/** Links stored documents to a client, an invoice or a project. */
export function ConnectDocumentsDialog({ fileIds, onClose, onDone, onPartial }: ConnectDocumentsDialogProps) {
  const { getToken } = useAuth();
  const [kind, setKind] = useState<Kind>('company');
  const [subjectId, setSubjectId] = useState<number | null>(null);
  const { busy, error, save } = useSaving();

  const connect = () => {
    if (!getToken || subjectId === null) return;
    void save(async () => {
      await linkEach(fileIds, (id) => attachDocument(id, kind, subjectId, getToken), onPartial);
      onDone();
    });
  };
  return (
    <FormDialog
      title={fileIds.length === 1 ? 'Connect document' : `Connect ${fileIds.length} documents`}
      label="Connect documents"
      detail="Link to a client, invoice, or work so it shows on that record too."
      saveLabel="Connect"
      busyLabel="Connecting…"
      canSave={subjectId !== null}
      onSave={connect}
      busy={busy}
      error={error}
      onClose={onClose}
    >
      <SubjectPicker
        kind={kind}
        subjectId={subjectId}
        onKind={(next) => {
          setKind(next);
          setSubjectId(null);
        }}
        onSubjectId={setSubjectId}
      />
    </FormDialog>
  );
}

/** Links one document after the other and stops at the first failure. */
async function linkEach(ids: number[], link: (id: number) => Promise<unknown>, onPartial?: (ids: number[]) => void) {
  for (const [at, id] of ids.entries()) {
    try {
      await link(id);
    } catch (failure) {
      onPartial?.(ids.slice(at));
      throw failure;
    }
  }
}

const option = (id: number, ...parts: string[]): SelectOption => ({
  value: String(id),
  label: joinParts(parts, ' — '),
});

/** A draft has no number yet, so its milestone and amount tell it from the others of its client. */
function invoiceOption(invoice: InvoiceRecord) {
  const { id, number, company_name } = invoice;
  if (number) return option(id, number, company_name ?? '');
  const { milestoneName = '', amount, currency } = invoiceRowFromApi(invoice);
  return option(id, 'Draft', company_name ?? '', milestoneName, formatMoney(amount, currency));
}

const OPTIONS: Record<Kind, (getToken: TokenGetter) => Promise<SelectOption[]>> = {
  company: async (getToken) => (await listCompanies(getToken)).map(({ id, name }) => option(id, name)),
  invoice: async (getToken) => (await listInvoices(getToken)).map(invoiceOption),
  work: async (getToken) =>
    (await listWorks(getToken)).map(({ id, name, company_name }) => option(id, name, company_name ?? '')),
};

type SubjectPickerProps = {
  kind: Kind;
  subjectId: number | null;
  onKind: (kind: Kind) => void;
  onSubjectId: (id: number) => void;
};

function SubjectPicker({ kind, subjectId, onKind, onSubjectId }: SubjectPickerProps) {
  const { getToken } = useAuth();
  const id = useId();
  // A kind that is chosen again shows its last list while the new one loads.
  const [lists, setLists] = useState<Partial<Record<Kind, SelectOption[]>>>({});
  const { error, reload } = useLoad(getToken && (() => OPTIONS[kind](getToken)), [kind, getToken], {
    onLoaded: (options) => setLists((all) => ({ ...all, [kind]: options })),
  });
  return (
    <>
      <div>
        <SegmentedControl options={KINDS} value={kind} onChange={onKind} />
      </div>
      <Captioned id={id} label={CAPTIONS[kind]}>
        <AppSelect
          id={id}
          className="w-full"
          options={lists[kind] ?? []}
          value={String(subjectId ?? '')}
          onChange={(value) => onSubjectId(Number(value))}
          placeholder={lists[kind] ? 'Choose…' : 'Loading…'}
        />
      </Captioned>
      {error && (
        <FormError>
          {error} <LinkButton onClick={reload}>Try again</LinkButton>
        </FormError>
      )}
    </>
  );
}
