import { useState } from 'react';
import { FileButton } from '../../files/FileButton';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { TextArea } from '../../kit/fields/Field';
import { PaperclipIcon, SparklesIcon, UploadCloudIcon } from '../../kit/icons';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import { Tabs } from '../../kit/Tabs';
import type { TokenGetter } from '../../lib/requests/api';
import { ShareAccessEditor } from '../../records/sharing/ShareAccessEditor';
import type { PlatformData } from '../../state/data';
import { ApprovalStepsEditor } from '../../team/ApprovalStepsEditor';
import { companyNameOf } from './create-records';
import {
  activeNames,
  CompanyIntakeFields,
  InvoiceIntakeFields,
  PurchaseRequestIntakeFields,
  QuoteIntakeFields,
} from './IntakeFields';
import {
  canCreateFromIntake,
  type IntakeDraft,
  type IntakeKind,
  initialIntakeDraft,
  mergeMappedDraft,
} from './intake-draft';
import { mapIntakeText, withFileSentence } from './map-text';
import { type IntakeOutcomes, useIntakeCreation } from './use-intake-creation';

const TEXTS = {
  quote: {
    title: 'New quote',
    detail: 'Paste notes or upload a file — Plovrin maps the fields. Or enter manually.',
    example: 'e.g. Orvik needs 500 holiday kits by Nov 15, budget ~$12.5k…',
    action: 'Create quote',
  },
  invoice: {
    title: 'New invoice',
    detail: 'Drop an email, PO, or description — we’ll map customer, work, and amount.',
    example: 'e.g. Bill Orvik for INV on Spring Swag, $9,200, Net 30…',
    action: 'Create invoice',
  },
  'purchase-request': {
    title: 'New purchase request',
    detail: 'Describe what you need (or upload a quote) and review the mapped request.',
    example: 'e.g. Order totes from Quillon Supply, about $5,160, needed by Oct 20…',
    action: 'Submit for approval',
  },
  company: {
    title: 'New company',
    detail: 'Paste a signature block or website blurb — we’ll map the company profile.',
    example: 'e.g. Company: Acme Industrial, a manufacturing supplier, www.acme.example…',
    action: 'Create company',
  },
};
const MODES = [
  { id: 'smart', label: 'Smart' },
  { id: 'manual', label: 'Manual' },
] as const;

/** "Mapping…" shows for this many milliseconds, so that the fields don't change unnoticed. */
const MAPPING_TIME = 450;

export type CompanyFollowUp = 'contact' | 'work' | 'invite' | 'done';

type SmartCreateDialogProps = IntakeOutcomes & {
  kind: IntakeKind;
  preferManual?: boolean;
  /** With `getToken`, the companies and works of `data` are the server's. */
  data: PlatformData;
  getToken?: TokenGetter;
  defaultCompanyId?: string | null;
  onClose: () => void;
  onCreatedCompany: (companyId: string, followUp: CompanyFollowUp) => void;
};

/** Turns pasted text into a quote, an invoice, a purchase request or a company. Mount it afresh for each opening. */
export function SmartCreateDialog(props: SmartCreateDialogProps) {
  const { kind, preferManual, data, getToken, defaultCompanyId, onClose, onCreatedCompany, ...outcomes } = props;
  const [mode, setMode] = useState<'smart' | 'manual'>(preferManual ? 'manual' : 'smart');
  const [paste, setPaste] = useState('');
  const [isMapping, setIsMapping] = useState(false);
  const [isRevealed, setIsRevealed] = useState(false);
  const [draft, setDraft] = useState(() => initialIntakeDraft(data, defaultCompanyId));
  const creation = useIntakeCreation({ kind, draft, data, getToken }, outcomes);
  const { title, detail, example, action } = TEXTS[kind];

  function map(text: string, fileName?: string) {
    setPaste(text);
    setIsMapping(true);
    setTimeout(() => {
      const mapped = mapIntakeText(kind, text, fileName, data);
      setDraft((now) => mergeMappedDraft(now, mapped));
      setIsRevealed(true);
      setIsMapping(false);
    }, MAPPING_TIME);
  }

  const { createdCompanyId } = creation;
  if (createdCompanyId) {
    return (
      <NextStep
        name={companyNameOf(draft)}
        onClose={onClose}
        onChoose={(next) => onCreatedCompany(createdCompanyId, next)}
      />
    );
  }

  const hasPaste = paste.trim() !== '';
  const showsFields = mode === 'manual' || isRevealed;
  const submitIntake = () => (showsFields ? creation.create() : map(paste));
  const form = { draft, data, patch: (changes: Partial<IntakeDraft>) => setDraft((now) => ({ ...now, ...changes })) };
  return (
    <FormDialog
      title={title}
      detail={detail}
      onClose={onClose}
      busy={creation.busy}
      error={creation.error}
      staysOpenWhileBusy
      saveLabel={!showsFields && hasPaste ? 'Map & continue' : action}
      busyLabel={action}
      canSave={!isMapping && (showsFields ? canCreateFromIntake(draft, kind, isRevealed) : hasPaste)}
      onSave={submitIntake}
    >
      <Tabs
        label="Mode"
        tabs={MODES}
        active={mode}
        onTab={(chosen) => {
          setMode(chosen);
          if (chosen === 'manual') setIsRevealed(true);
        }}
      />
      {mode === 'smart' && (
        <div className="grid grid-cols-1 gap-2">
          <TextArea
            label="Paste anything"
            rows={5}
            placeholder={example}
            value={paste}
            onChange={({ target }) => setPaste(target.value)}
          />
          <div className="flex items-center gap-2">
            <FileButton label="Upload file" onFiles={([{ name }]) => map(withFileSentence(kind, paste, name), name)}>
              <UploadCloudIcon size={14} />
              Upload file
            </FileButton>
            {draft.fileName && (
              <span className="flex min-w-0 items-center gap-1 text-ink-3 text-xs">
                <PaperclipIcon size={12} className="shrink-0" />
                <span className="truncate">{draft.fileName}</span>
              </span>
            )}
            <SecondaryButton className="ml-auto" disabled={!hasPaste} busy={isMapping} onClick={() => map(paste)}>
              <SparklesIcon size={14} />
              {isMapping ? 'Mapping…' : 'Map with Plovrin'}
            </SecondaryButton>
          </div>
          <p role="status" className="text-ink-3 text-xs">
            {isRevealed && 'Review the mapped fields below — edit anything before creating.'}
          </p>
        </div>
      )}
      {showsFields && (
        <div className="grid grid-cols-1 gap-4">
          {kind === 'quote' && <QuoteIntakeFields {...form} />}
          {kind === 'invoice' && <InvoiceIntakeFields {...form} />}
          {kind === 'purchase-request' && (
            <>
              <PurchaseRequestIntakeFields {...form} />
              <ApprovalStepsEditor {...creation.approvers} memberNames={activeNames(data)} />
            </>
          )}
          {kind === 'company' && (
            <>
              <CompanyIntakeFields {...form} hasNotes={!getToken} />
              <ShareAccessEditor noun="client" {...creation.sharing} />
            </>
          )}
        </div>
      )}
    </FormDialog>
  );
}

type NextStepProps = { name: string; onClose: () => void; onChoose: (followUp: CompanyFollowUp) => void };

const NextStep = ({ name, onClose, onChoose }: NextStepProps) => (
  <Dialog
    title="Company created"
    onClose={onClose}
    detail={
      <>
        <strong className="font-semibold text-ink">{name}</strong> is ready. What would you like to do next?
      </>
    }
    footer={
      <>
        <SecondaryButton onClick={() => onChoose('contact')}>Add contact</SecondaryButton>
        <SecondaryButton onClick={() => onChoose('work')}>Create quote</SecondaryButton>
        <SecondaryButton onClick={() => onChoose('invite')}>Invite company</SecondaryButton>
        <PrimaryButton onClick={() => onChoose('done')}>Done</PrimaryButton>
      </>
    }
  />
);
