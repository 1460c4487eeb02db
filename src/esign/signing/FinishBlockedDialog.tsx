/*
 * Tells a signer which required fields are still empty and lets them jump to one. The counts come
 * from `progressOf` over the whole list, while the rows below show just the unfilled entries.
 */
import { SecondaryButton } from '../../kit/Button';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { BAR_BUTTON } from './SigningBar';
import { progressOf, type RequiredFieldEntry } from './signing-rules';

type FinishBlockedDialogProps = {
  /**
   * Pass the filled entries as well, or "2 of 3 filled" would be counted wrongly.
   */
  required: RequiredFieldEntry[];
  /** Whether each entry says in which document it stands. */
  namesDocuments: boolean;
  /**
   * Choosing a row calls this and not `onClose`, so the caller has to close the dialog itself.
   */
  onGo: (entry: RequiredFieldEntry) => void;
  onClose: () => void;
};

/**
 * An entry without an `id` stays listed but disabled, and its key falls back to its place among
 * the empty ones. Pages and documents count from 0, so page 0 of document 0 reads "1." and "Page
 * 1".
 */
export function FinishBlockedDialog({ required, namesDocuments, onGo, onClose }: FinishBlockedDialogProps) {
  const { filled, total, left } = progressOf(required);
  // The verb goes along with the number: "1 required field is", but "2 required fields are".
  const subject = left === 1 ? '1 required field is' : `${left} required fields are`;
  return (
    <Dialog
      title="Required fields are still empty"
      detail={`${subject} still empty (${filled} of ${total} filled). Choose one below to go to it.`}
      onClose={onClose}
      footer={
        <SecondaryButton onClick={onClose} className={BAR_BUTTON}>
          Keep editing
        </SecondaryButton>
      }
    >
      <ul aria-label="Empty required fields" className="divide-y divide-line border-line border-y">
        {required
          .filter((entry) => !entry.filled)
          .map((entry, index) => (
            <li key={entry.id ?? `unstored-${index}`}>
              <button
                type="button"
                disabled={entry.id === undefined}
                onClick={() => onGo(entry)}
                className="-outline-offset-2 flex min-h-13 w-full items-center justify-between gap-4 px-1 py-2 text-left enabled:hover:bg-hover disabled:opacity-45"
              >
                <span className="min-w-0 [overflow-wrap:anywhere]">
                  <span className="block font-medium">{entry.name}</span>
                  <span className="block text-ink-3 text-xs">
                    {namesDocuments && `${entry.documentIndex + 1}. ${entry.filename} · `}
                    <span className="whitespace-nowrap">{`Page ${entry.page + 1}`}</span>
                  </span>
                </span>
                <span className="shrink-0 font-medium text-accent-ink">Go to field</span>
              </button>
            </li>
          ))}
      </ul>
    </Dialog>
  );
}
