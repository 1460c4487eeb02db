import { signatureStatusLabel, signatureStatusTone } from '../../esign/signature-labels';
import type { LibraryDocument } from '../../files/file-api';
import { type RowAction, RowActions } from '../../kit/pop-ups/RowActions';
import { StatusPill } from '../../kit/StatusPill';
import { documentSubjectOpener, fileTypeLabel, type SubjectOpeners, versionGroupOf } from './document-labels';

/** What the library's lists can do with one document. */
export type DocumentActions = SubjectOpeners & {
  deletingId: number | null;
  onOpen: (document: LibraryDocument) => void;
  onDownload: (document: LibraryDocument) => void;
  onDelete: (document: LibraryDocument) => void;
  onConnect: (ids: number[]) => void;
};
export type DocumentProps = { document: LibraryDocument; actions: DocumentActions };

/** The `data-row` of a document. All versions share it, so the focus returns there after a new version too. */
export const documentRowId = (document: LibraryDocument) => `file-${versionGroupOf(document)}`;

export const FileTypeBadge = ({ document }: { document: LibraryDocument }) => (
  <span
    aria-hidden="true"
    className="inline-flex h-6 w-11 shrink-0 items-center justify-center rounded-sm bg-press font-medium text-2xs text-ink-2"
  >
    {fileTypeLabel(document)}
  </span>
);

/** Shows `otherwise` for a status without a label. */
export function SignaturePill({ status, otherwise }: { status?: string | null; otherwise?: string }) {
  const label = signatureStatusLabel(status);
  return label ? <StatusPill tone={signatureStatusTone(status)}>{label}</StatusPill> : otherwise;
}

/** A text about the linked record, which is a link if that record can be opened. */
export function SubjectLink({ document, actions, children }: DocumentProps & { children: string }) {
  const open = documentSubjectOpener(document, actions.onOpenCompany, actions.onOpenSubject);
  const Text = open ? 'button' : 'span';
  return (
    <Text
      type={open && 'button'}
      title={children}
      onClick={open}
      className={`block max-w-full truncate text-left leading-6 ${open ? 'hover:text-accent-ink hover:underline' : ''}`}
    >
      {children}
    </Text>
  );
}

/** `first` is an entry to show between "Open" and "Download". */
export function DocumentMenu({ document, actions, first }: DocumentProps & { first?: RowAction | false }) {
  const isDeleting = actions.deletingId === document.id;
  return (
    <RowActions
      name={document.filename}
      onOpen={() => actions.onOpen(document)}
      actions={[
        first,
        { label: 'Download', onClick: () => actions.onDownload(document) },
        document.can_delete && {
          label: isDeleting ? 'Deleting…' : 'Delete',
          danger: true,
          disabled: isDeleting,
          onClick: () => actions.onDelete(document),
        },
      ]}
    />
  );
}
