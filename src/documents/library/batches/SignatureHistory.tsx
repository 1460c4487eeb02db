import type { LibraryDocument } from '../../../files/file-api';
import { TableHeaderCell } from '../../../kit/list/header-cells';
import { ListCard } from '../../../kit/list/ListCard';
import { EmptyState } from '../../../kit/states';
import { type DocumentActions, SignaturePill } from '../document-cells';
import { documentCount, shortDocumentDate } from '../document-labels';
import { filterDocuments } from '../filters';
import { LibraryTable } from '../LibraryTable';
import { MoreOnScroll } from '../MoreOnScroll';
import type { LibraryView } from '../use-library-view';
import { groupIntoBatches } from './batches';
import { SignatureBatchRow } from './SignatureBatchRow';

type SignatureHistoryProps = {
  /** The documents that were sent for e-signature. */
  sent: LibraryDocument[];
  view: LibraryView;
  actions: DocumentActions;
  onOpenBatch: (key: string) => void;
};

export function SignatureHistory({ sent, view, actions, onOpenBatch }: SignatureHistoryProps) {
  const { search, signature, attachment, visible } = view;
  const found = filterDocuments(sent, search, signature, attachment);
  const sends = groupIntoBatches(found).filter(({ kind }) => kind === 'signature');
  const shown = sends.slice(0, visible);
  if (sends.length === 0) {
    return sent.length > 0 || view.isFiltered ? (
      <EmptyState title="No sends match" detail="Try a different search or clear the filters." />
    ) : (
      <EmptyState
        title="No e-signature sends yet"
        detail="Select documents and choose Send for e-signature to start one."
      />
    );
  }
  return (
    <>
      <LibraryTable
        label="E-signature history"
        head={
          <>
            <TableHeaderCell>Send</TableHeaderCell>
            <TableHeaderCell width="18%">Linked to</TableHeaderCell>
            <TableHeaderCell className="w-36">Status</TableHeaderCell>
            <TableHeaderCell width="13%">Sent by</TableHeaderCell>
          </>
        }
        rows={shown.map((group) => (
          <SignatureBatchRow
            key={group.key}
            group={group}
            expanded={view.expanded.includes(group.key)}
            onToggle={() => view.toggleBatch(group.key)}
            onOpenBatch={() => onOpenBatch(group.key)}
            actions={actions}
          />
        ))}
        cards={shown.map(({ key, title, documents, lastActivity, status }) => (
          <li key={key} data-row={key}>
            <ListCard
              title={title}
              meta={[documentCount(documents.length), shortDocumentDate(lastActivity)]}
              status={<SignaturePill status={status} />}
              onClick={() => onOpenBatch(key)}
            />
          </li>
        ))}
      />
      {sends.length > visible && <MoreOnScroll visible={visible} onMore={view.showMore} />}
    </>
  );
}
