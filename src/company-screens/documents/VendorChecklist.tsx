/*
 * Shows which documents a contractor has on file, and lets the person open, replace or add each of
 * them. It joins two sources that load separately: the checklist gives the slots, and the
 * company's files give the file behind a slot. `slotStatus` turns the pair into one of three
 * texts, and that text decides the icon and the buttons of a card. The uploads run through the
 * shared `actions`, so one that was started elsewhere in the panel disables the buttons here too.
 */
import { useState } from 'react';
import type { ComplianceSlot, VendorCompliance } from '../../companies/vendor-compliance';
import { FileButton } from '../../files/FileButton';
import { SensitiveBadge } from '../../files/SensitiveBadge';
import type { StoredFile } from '../../files/stored-file';
import { SecondaryButton } from '../../kit/Button';
import { AlertCircleIcon, CheckCircleIcon, ClockIcon } from '../../kit/icons';
import { StatusPill } from '../../kit/StatusPill';
import { LoadingState } from '../../kit/states';
import { checklistSummary, type SlotStatus, slotStatus } from './checklist-rules';
import type { CompanyDocumentActions } from './use-company-document-actions';
import type { CompanyDocuments } from './use-company-documents';

/** The documents that the server expects from a contractor, each with its status and its own upload. */
export function VendorChecklist({
  documents,
  actions,
}: {
  documents: CompanyDocuments;
  actions: CompanyDocumentActions;
}) {
  const { checklist, files, areFilesCurrent } = documents;
  // Matters on narrow screens only. From the `md` width on, the cards show whatever its value, and
  // the button that changes it is hidden.
  const [isOpen, setOpen] = useState(false);
  // An error hides a value that may still be there, so the summary and the badge never stand
  // beside the message about the failure.
  const compliance = checklist.error ? undefined : checklist.value;
  const summary = compliance && checklistSummary(compliance);
  // The cards wait for the files as well as for the checklist, as a slot can't find its file
  // before they are there. If the files failed to load, `documents.error` ends the wait, and the
  // cards show what the checklist alone can tell.
  return (
    <section aria-label="Checklist" className="border-line border-b p-4">
      <div className="flex flex-wrap items-center gap-x-3 gap-y-1">
        <h3 className="font-semibold text-base">Checklist</h3>
        <p className="figures mr-auto text-ink-2 text-xs">
          {summary ?? (checklist.error ? 'Could not load the checklist' : 'Loading…')}
        </p>
        {compliance && (
          <>
            <NecBadge {...compliance} />
            <span title="Custom checklist items are not available yet" className="max-md:hidden">
              <SecondaryButton size="sm" disabled>
                Edit checklist
              </SecondaryButton>
            </span>
          </>
        )}
        <SecondaryButton
          size="sm"
          className="tap ml-auto md:hidden"
          aria-expanded={isOpen}
          onClick={() => setOpen(!isOpen)}
        >
          {isOpen ? 'Hide' : 'Show'}
        </SecondaryButton>
      </div>
      <div className={`mt-2 ${isOpen ? '' : 'max-md:hidden'}`}>
        {checklist.error ? (
          <div role="alert" className="flex items-center justify-between gap-3">
            <p>
              The checklist could not be loaded. <span className="text-ink-2">{checklist.error}</span>
            </p>
            <SecondaryButton size="sm" className="max-md:tap" onClick={documents.reload}>
              Retry
            </SecondaryButton>
          </div>
        ) : compliance && (files || documents.error) ? (
          <ul className="-mb-2 divide-y divide-line">
            {compliance.slots.map((slot) => {
              // Undefined if the slot has no file, if the files didn't load, or if the list
              // doesn't hold that file. The card then has no button to open it and no badge.
              const file = files?.find(({ id }) => id === slot.file_id);
              // For a slot that is `on_file` with file 7, a current list without 7 gives "Not on
              // file". If the list isn't current, the slot stays "On file".
              const status = slotStatus(slot, file, areFilesCurrent);
              return <ChecklistSlotCard key={slot.id} slot={slot} file={file} status={status} actions={actions} />;
            })}
          </ul>
        ) : (
          <LoadingState label="Loading checklist…" />
        )}
      </div>
    </section>
  );
}

/**
 * Takes `nec_eligible` as the server gives it and doesn't compare the paid sum with the threshold
 * itself. The sum appears in the tooltip only.
 */
function NecBadge({ nec_eligible, nec_paid_ytd, nec_threshold, nec_year }: VendorCompliance) {
  // At most two decimals, in the format of the browser's language: with US English, 1234.567 reads
  // "1,234.57" and 1234.5 reads "1,234.5".
  const paid = nec_paid_ytd.toLocaleString(undefined, { maximumFractionDigits: 2 });
  return (
    <span title={`Paid $${paid} in ${nec_year}. Eligible at $${nec_threshold}+ USD.`} className="flex">
      <StatusPill tone={nec_eligible ? 'accent' : 'neutral'}>
        {nec_eligible ? `1099-NEC ${nec_year}` : `Under $${nec_threshold} in ${nec_year}`}
      </StatusPill>
    </span>
  );
}

/**
 * The keys are the texts of `SlotStatus`. A new status needs an entry here, because each card
 * reads its icon and colour by that text.
 */
const MARKS = {
  'On file': { Icon: CheckCircleIcon, ink: 'text-success' },
  'Awaiting signature': { Icon: ClockIcon, ink: 'text-warning' },
  'Not on file': { Icon: AlertCircleIcon, ink: 'text-ink-3' },
};

type SlotProps = { slot: ComplianceSlot; file?: StoredFile; status: SlotStatus; actions: CompanyDocumentActions };

/**
 * One slot of the checklist. Opening needs a file that was found, while uploading needs only
 * `canManage`, so a slot whose file isn't in the list can still get a new one.
 */
function ChecklistSlotCard({ slot, file, status, actions }: SlotProps) {
  const { canManage, uploader } = actions;
  const isMissing = status === 'Not on file';
  const { Icon, ink } = MARKS[status];
  // `as const` keeps "sm" a literal type, which the `size` of the buttons below would not accept
  // as a plain string.
  const button = { size: 'sm', className: 'max-md:tap' } as const;
  // The template belongs to the slot "w9" alone. Another slot with a template has its button
  // disabled meanwhile, but doesn't read "Working…".
  const isStarting = uploader === 'template' && slot.id === 'w9';
  // `uploader` names the slot that is being filled: for the slot "w9" it is "slot w9". Just that
  // card reads "Uploading…", though the upload buttons of all cards are disabled.
  const isUploading = uploader === `slot ${slot.id}`;
  const uploadLabel = isMissing ? 'Upload' : 'Replace';
  // A missing document that is required gets the warning colour in place of the grey from `MARKS`.
  // The file input takes one file, and the slot's id goes along with it to `upload`.
  return (
    <li aria-label={slot.label} className="flex min-h-13 flex-wrap items-center gap-x-3 gap-y-1 py-2">
      <Icon size={16} className={`shrink-0 ${isMissing && slot.required ? 'text-warning' : ink}`} />
      <div className="min-w-0 flex-1 basis-32">
        <p className="flex flex-wrap items-center gap-x-2">
          <span className="font-medium [overflow-wrap:anywhere]">
            {slot.label}
            {slot.required && <span className="font-normal text-ink-2"> (Required)</span>}
          </span>
          {file?.sensitive && <SensitiveBadge />}
        </p>
        <p className="text-ink-2 text-xs">{status}</p>
      </div>
      <div className="ml-auto flex gap-2">
        {!isMissing && file && (
          <SecondaryButton {...button} onClick={() => actions.openCompanyFile(file)}>
            {status === 'On file' ? 'Open' : 'Remind'}
          </SecondaryButton>
        )}
        {canManage && isMissing && slot.has_template && (
          <SecondaryButton {...button} busy={isStarting} disabled={!!uploader} onClick={actions.startFromTemplate}>
            {isStarting ? 'Working…' : 'Start from template'}
          </SecondaryButton>
        )}
        {canManage && (
          <FileButton
            {...button}
            label={`File for ${slot.label}`}
            accept=".pdf,.png,.jpg,.jpeg,.doc,.docx"
            busy={isUploading}
            disabled={!!uploader}
            onFiles={([chosen]) => actions.upload([chosen], slot.id)}
          >
            {isUploading ? 'Uploading…' : uploadLabel}
          </FileButton>
        )}
      </div>
    </li>
  );
}
