import { signatureStatusLabel } from '../../../esign/signature-labels';
import { SensitiveBadge } from '../../../files/SensitiveBadge';
import { ChevronDownIcon, ChevronRightIcon, SendIcon } from '../../../kit/icons';
import { RowActions } from '../../../kit/pop-ups/RowActions';
import { StatusPill } from '../../../kit/StatusPill';
import { documentSizeLabel } from '../../../lib/formats/file-sizes';
import {
  type DocumentActions,
  DocumentMenu,
  type DocumentProps,
  documentRowId,
  FileTypeBadge,
  SignaturePill,
} from '../document-cells';
import { documentCount, documentSubject, lastActivityOf, shortDocumentDate } from '../document-labels';
import { Cell, ControlsCell, Name, NameCell, Row } from '../LibraryTable';
import type { DocumentBatchGroup } from './batches';

type SignatureBatchRowProps = {
  group: DocumentBatchGroup;
  expanded: boolean;
  onToggle: () => void;
  onOpenBatch: () => void;
  actions: DocumentActions;
};

const SECOND_LINE = 'font-normal text-ink-3 text-xs';

/** One send for e-signature, which unfolds into its documents. */
export function SignatureBatchRow({ group, expanded, onToggle, onOpenBatch, actions }: SignatureBatchRowProps) {
  const { key, title, documents, status, lastActivity } = group;
  const [first] = documents;
  const subject = documents.map(documentSubject).find(Boolean);
  const Chevron = expanded ? ChevronDownIcon : ChevronRightIcon;
  return (
    <>
      <Row data-row={key} onOpen={onToggle} className="h-13!">
        <NameCell>
          <button
            type="button"
            aria-label={`${expanded ? 'Collapse' : 'Expand'} ${title}`}
            aria-expanded={expanded}
            onClick={onToggle}
            className="flex max-w-full items-center gap-2.5 text-left outline-offset-0"
          >
            <Chevron size={14} className="shrink-0 text-ink-3" />
            <SendIcon size={16} className="shrink-0 text-ink-3" />
            <Name>{title}</Name>
          </button>
          <span className={`block pl-12.5 ${SECOND_LINE}`}>{documentCount(documents.length)}</span>
        </NameCell>
        <Cell>
          {subject?.name ?? 'Not linked'}
          {subject && <span className={`block ${SECOND_LINE}`}>{subject.kind}</span>}
        </Cell>
        <Cell>
          <SignaturePill status={status} otherwise="—" />
        </Cell>
        <Cell>{documents.find(({ uploaded_by }) => uploaded_by)?.uploaded_by ?? '—'}</Cell>
        <Cell>{shortDocumentDate(lastActivity)}</Cell>
        <ControlsCell className="pr-3">
          <RowActions
            name={title}
            onOpen={onOpenBatch}
            actions={[first && { label: 'Download', onClick: () => actions.onDownload(first) }]}
          />
        </ControlsCell>
      </Row>
      {expanded &&
        documents.map((document) => <SentDocumentRow key={document.id} document={document} actions={actions} />)}
    </>
  );
}

function SentDocumentRow({ document, actions }: DocumentProps) {
  const { signature_status: status } = document;
  const open = () => actions.onOpen(document);
  return (
    <Row data-row={documentRowId(document)} onOpen={open} className="h-13! bg-sunken/60">
      <NameCell>
        <div className="flex items-center gap-2.5 pl-6">
          <FileTypeBadge document={document} />
          <div className="min-w-0">
            <button type="button" onClick={open} className="block text-left">
              <Name>{document.filename}</Name>
            </button>
            <div className={`flex items-center gap-2 ${SECOND_LINE}`}>
              {documentSizeLabel(document.size)}
              {document.sensitive && <SensitiveBadge />}
            </div>
          </div>
        </div>
      </NameCell>
      <Cell>{documentSubject(document)?.name ?? 'Not linked'}</Cell>
      <Cell>
        {status && !signatureStatusLabel(status) ? (
          <StatusPill>Not required</StatusPill>
        ) : (
          <SignaturePill status={status} otherwise="—" />
        )}
      </Cell>
      <Cell>{document.uploaded_by || '—'}</Cell>
      <Cell>{shortDocumentDate(lastActivityOf(document))}</Cell>
      <ControlsCell className="pr-3">
        <DocumentMenu document={document} actions={actions} />
      </ControlsCell>
    </Row>
  );
}
