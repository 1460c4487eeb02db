import { useState } from 'react';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { coverMark } from '../../kit/focus';
import { PlusIcon } from '../../kit/icons';
import { Note } from '../../kit/Note';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { StatusPill } from '../../kit/StatusPill';
import { Surface } from '../../kit/Surface';
import { useIsMounted, useSaving } from '../../kit/use-saving';
import { askToLeave, useUnsaved } from '../../kit/use-unsaved';
import { formatMoneyExact } from '../../lib/formats/money';
import { pluralize } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import { DetailHeader } from '../../records/page/DetailHeader';
import type { ExpenseReport } from '../expense-report';
import { ReceiptChooser, UploadStatus } from './ReceiptChooser';
import { type Picture, ReceiptRow, ROW_GRID } from './ReceiptRow';
import { claimsOf, keyOf, listOf, repeatedKeys } from './receipt-review';
import { type ReviewButton, useReceiptReview } from './use-receipt-review';
import type { ReceiptUploads } from './use-receipt-uploads';

export type ReviewOutcomes = { onSavedForLater: (id: number) => void; onDone: (id: number) => void };

type ReviewStepProps = ReviewOutcomes & {
  report: ExpenseReport;
  uploads: ReceiptUploads;
  getToken: TokenGetter;
  onCancel: () => void;
};

/** The page on which a claimant corrects the rows that the server has read, and confirms them. */
export function ReviewStep({ report, uploads, getToken, onCancel, onSavedForLater, onDone }: ReviewStepProps) {
  const { id } = report;
  const saving = useSaving<ReviewButton>();
  const { rows, unread, ...review } = useReceiptReview(report, getToken, saving);
  const [isAdding, setIsAdding] = useState(false);
  const [picture, setPicture] = useState<Picture | null>(null);
  const isMounted = useIsMounted();
  const { busyWith, error } = saving;
  const busy = saving.busy || uploads.busy;
  // While a date is judged, the person types on.
  const isLocked = busy && busyWith !== 'judge';
  const claims = claimsOf(rows);
  const total = claims.reduce((sum, { amount }) => sum + amount, 0);
  const repeated = repeatedKeys(rows, review.files);

  /** Leaves the page once the press has succeeded, unless the person has left it meanwhile. */
  async function finish(button: ReviewButton, press: () => Promise<unknown>, leavePage: (id: number) => void) {
    const isDone = await saving.save(press, button);
    if (isDone && isMounted.current) leavePage(id);
  }

  /**
   * Saves before the page is left. A report that can't be saved holds nobody: the second time, or while a date is judged,
   * it is only a question.
   */
  async function saveBeforeLeaving() {
    const isSaved = await saving.save(review.save, 'save');
    return isSaved || ((busy || error !== null) && askToLeave());
  }
  useUnsaved(review.isChanged && !isLocked, saveBeforeLeaving);

  const addReceiptsToReview = () =>
    uploads.upload(async () => {
      uploads.setProgress(null);
      saving.setError(null);
      await review.read(async (onAttached) => {
        await uploads.attachAll(id, onAttached);
        uploads.setProgress(`Reading ${pluralize(uploads.files.length, 'new receipt')}…`);
      });
      setIsAdding(false);
    });

  return (
    <div className="flex flex-1 flex-col gap-3">
      <DetailHeader
        backLabel="Expenses"
        onBack={onCancel}
        title="Review expenses"
        badge={<StatusPill tone="warning">Review</StatusPill>}
      >
        <SecondaryButton
          disabled={busy}
          onClick={() => {
            uploads.clear();
            setIsAdding(true);
          }}
        >
          <PlusIcon size={14} />
          Add receipts
        </SecondaryButton>
      </DetailHeader>
      <p className="text-ink-2 max-md:px-4">Confirm each receipt, then we write the Excel expense form.</p>
      {unread.length > 0 && (
        <div className="max-md:px-4">
          <Note tone="warning">
            Not read and not in the total: {unread.map(({ filename }) => filename).join(', ')}{' '}
            <LinkButton
              className="tap underline"
              disabled={busy}
              onClick={() => saving.save(() => review.read(), 'read')}
            >
              {busyWith === 'read' ? 'Reading…' : 'Try again'}
            </LinkButton>
          </Note>
        </div>
      )}
      <Surface className="overflow-hidden max-md:rounded-none max-md:border-x-0">
        <div aria-hidden="true" className={`${ROW_GRID} caps border-line border-b py-2.5 text-ink-3 max-md:hidden`}>
          <span>Include</span>
          <span>Details</span>
        </div>
        <ul aria-label="Receipts" className="relative divide-y divide-line">
          {listOf(rows).map((row) => (
            <ReceiptRow
              key={row.id}
              row={row}
              address={review.addressOf(row)}
              isRepeated={repeated.includes(keyOf(row))}
              disabled={isLocked}
              onChange={(changes) => review.updateReceipt(row, changes)}
              onOpen={() => review.openReceipt(row)}
              onPreview={setPicture}
            />
          ))}
        </ul>
        {listOf(rows).length === 0 && <p className="p-8 text-center text-ink-2">Receipts that you add appear here.</p>}
      </Surface>
      {/* The room at the right is for the assistant's button, which floats over that corner. */}
      <div
        data-action-bar
        {...coverMark}
        className="sticky bottom-0 z-sticky mt-auto flex flex-wrap items-center justify-end gap-2 border-line bg-panel px-4 py-3 max-md:border-t md:rounded-lg md:border md:pr-18 md:shadow-menu"
      >
        {error && (
          <div className="w-full">
            <FormError>{error}</FormError>
          </div>
        )}
        <p className="figures mr-auto font-medium max-sm:w-full">
          {claims.length} included · est. {formatMoneyExact(total)}
        </p>
        <SecondaryButton
          busy={busyWith === 'save'}
          disabled={busy}
          onClick={() => finish('save', review.save, onSavedForLater)}
        >
          {busyWith === 'save' ? 'Saving…' : 'Save for later'}
        </SecondaryButton>
        <PrimaryButton
          busy={busyWith === 'confirm'}
          disabled={busy || claims.length === 0}
          onClick={() => finish('confirm', review.confirm, onDone)}
        >
          {busyWith === 'confirm' ? 'Writing form…' : 'Confirm and create Excel'}
        </PrimaryButton>
      </div>
      {isAdding && (
        <AddReceiptsDialog uploads={uploads} onAdd={addReceiptsToReview} onClose={() => setIsAdding(false)} />
      )}
      {picture && (
        <Dialog size="lg" title={picture.name} onClose={() => setPicture(null)}>
          <img src={picture.url} alt={picture.name} className="mx-auto max-w-full" />
        </Dialog>
      )}
    </div>
  );
}

type AddReceiptsDialogProps = { uploads: ReceiptUploads; onAdd: () => void; onClose: () => void };

function AddReceiptsDialog({ uploads, onAdd, onClose }: AddReceiptsDialogProps) {
  const { busy, opening, files } = uploads;
  return (
    <Dialog
      title="Add receipts"
      detail="Upload more receipts. We extract them and add them to this review."
      busy={busy || opening}
      onClose={onClose}
      footer={
        <>
          <UploadStatus uploads={uploads} fallback="Working…" />
          <SecondaryButton disabled={busy || opening} onClick={onClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton busy={busy} disabled={opening || files.length === 0} onClick={onAdd}>
            {busy ? 'Uploading…' : 'Upload and extract'}
          </PrimaryButton>
        </>
      }
    >
      <ReceiptChooser uploads={uploads} />
    </Dialog>
  );
}
