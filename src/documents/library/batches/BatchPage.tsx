import { PrimaryButton, SecondaryButton } from '../../../kit/Button';
import { notePressStart } from '../../../kit/list/row-press';
import { Surface } from '../../../kit/Surface';
import { documentSizeLabel } from '../../../lib/formats/file-sizes';
import { joinParts } from '../../../lib/formats/names';
import { DetailHeader } from '../../../records/page/DetailHeader';
import {
  type DocumentActions,
  DocumentMenu,
  type DocumentProps,
  documentRowId,
  FileTypeBadge,
  SignaturePill,
  SubjectLink,
} from '../document-cells';
import { documentCount, documentSubject, isUnattachedDocument, shortDocumentDate } from '../document-labels';
import { Name, rowClick } from '../LibraryTable';
import type { DocumentBatchGroup } from './batches';

type BatchPageProps = {
  group: DocumentBatchGroup;
  actions: DocumentActions;
  onBack: () => void;
  onSend: () => void;
  /** The batch's sharing is being read, which comes before sending a private batch again. */
  isSending: boolean;
};

/** The documents that were uploaded or sent together. */
export function BatchPage({ group, actions, onBack, onSend, isSending }: BatchPageProps) {
  const { title, documents, status, lastActivity } = group;
  const unattached = documents.filter(isUnattachedDocument).map(({ id }) => id);
  const size = documents.reduce((sum, document) => sum + document.size, 0);
  return (
    <>
      <div className="max-md:-mx-4 max-md:-mt-4 md:-mt-2">
        <DetailHeader backLabel="Documents" onBack={onBack} title={title} badge={<SignaturePill status={status} />} />
      </div>
      <div className="flex flex-wrap items-center justify-between gap-3 md:-mt-3">
        <p className="figures text-ink-2">
          {joinParts([
            documentCount(documents.length),
            documentSizeLabel(size),
            `Last activity ${shortDocumentDate(lastActivity)}`,
          ])}
        </p>
        <div className="flex gap-2">
          {unattached.length > 0 && (
            <SecondaryButton onClick={() => actions.onConnect(unattached)}>Connect</SecondaryButton>
          )}
          <PrimaryButton busy={isSending} onClick={onSend}>
            Send for e-signature
          </PrimaryButton>
        </div>
      </div>
      <Surface className="overflow-clip">
        <ul aria-label="Documents" className="divide-y divide-line">
          {documents.map((document) => (
            <BatchLine key={document.id} document={document} actions={actions} />
          ))}
        </ul>
      </Surface>
    </>
  );
}

function BatchLine({ document, actions }: DocumentProps) {
  const subject = documentSubject(document);
  const open = () => actions.onOpen(document);
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the file name is a button that does the same.
    <li
      data-row={documentRowId(document)}
      onMouseDown={notePressStart}
      onClick={rowClick(open)}
      className="flex min-h-13 cursor-pointer items-center gap-2.5 py-1.5 pr-3 pl-4 transition-colors max-md:py-3 hover:bg-hover"
    >
      <FileTypeBadge document={document} />
      <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-3 gap-y-1">
        <div className="min-w-0 flex-1 basis-48">
          <button type="button" onClick={open} className="block text-left font-medium text-ink">
            <Name>{document.filename}</Name>
          </button>
          <div className="figures flex flex-wrap items-center gap-x-1 text-ink-3 text-xs">
            {subject && (
              <>
                <SubjectLink document={document} actions={actions}>
                  {subject.name}
                </SubjectLink>
                {' · '}
              </>
            )}
            {joinParts([documentSizeLabel(document.size), document.uploaded_by])}
          </div>
        </div>
        <SignaturePill status={document.signature_status} />
      </div>
      <DocumentMenu
        document={document}
        actions={actions}
        first={!subject && { label: 'Connect', onClick: () => actions.onConnect([document.id]) }}
      />
    </li>
  );
}
