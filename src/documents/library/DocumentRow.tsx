import { SensitiveBadge } from '../../files/SensitiveBadge';
import { LinkButton } from '../../kit/Button';
import { ListCard } from '../../kit/list/ListCard';
import { RowCheckbox } from '../../kit/list/RowCheckbox';
import { joinParts } from '../../lib/formats/names';
import { DocumentMenu, type DocumentProps, documentRowId, FileTypeBadge, SubjectLink } from './document-cells';
import { documentSubject, lastActivityOf, shortDocumentDate } from './document-labels';
import { Cell, ControlsCell, Name, NameCell, Row } from './LibraryTable';

type DocumentRowProps = DocumentProps & { isSelected: boolean; onSelect: (id: number, isSelected: boolean) => void };

export function DocumentRow({ document, actions, isSelected, onSelect }: DocumentRowProps) {
  const subject = documentSubject(document);
  const open = () => actions.onOpen(document);
  return (
    <Row data-row={documentRowId(document)} isSelected={isSelected} onOpen={open}>
      <ControlsCell className="pl-4">
        <RowCheckbox
          label={`Select ${document.filename}`}
          checked={isSelected}
          onChange={(isTicked) => onSelect(document.id, isTicked)}
        />
      </ControlsCell>
      <NameCell>
        <div className="flex items-center gap-2.5">
          <FileTypeBadge document={document} />
          <button type="button" onClick={open} className="min-w-0 text-left">
            <Name>{document.filename}</Name>
          </button>
          {document.sensitive && <SensitiveBadge />}
        </div>
      </NameCell>
      <ControlsCell>
        {subject ? (
          <SubjectLink document={document} actions={actions}>
            {joinParts([subject.name, subject.kind])}
          </SubjectLink>
        ) : (
          <LinkButton className="h-6" onClick={() => actions.onConnect([document.id])}>
            + Link to contact
          </LinkButton>
        )}
      </ControlsCell>
      <Cell>{document.uploaded_by || '—'}</Cell>
      <Cell>{shortDocumentDate(lastActivityOf(document))}</Cell>
      <ControlsCell className="pr-3">
        <DocumentMenu document={document} actions={actions} />
      </ControlsCell>
    </Row>
  );
}

export const DocumentCard = ({ document, actions }: DocumentProps) => (
  <li data-row={documentRowId(document)}>
    <ListCard
      title={document.filename}
      status={document.sensitive && <SensitiveBadge />}
      meta={[document.uploaded_by || '—', shortDocumentDate(lastActivityOf(document))]}
      onClick={() => actions.onOpen(document)}
    />
  </li>
);
