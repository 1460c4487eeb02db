import { Fragment } from 'react';
import { ChevronRightIcon, FolderIcon } from '../../kit/icons';
import { ListCard } from '../../kit/list/ListCard';
import { shortDocumentDate } from './document-labels';
import type { FolderCrumb, FolderKind, LibraryFolder } from './folders';
import { Cell, Name, NameCell, Row } from './LibraryTable';

const FOLDER_KIND_COLORS: Record<FolderKind, string> = {
  company: 'text-info',
  work: 'text-violet',
  invoice: 'text-success',
  bill: 'text-warning',
  employee: 'text-ink-3',
  employees: 'text-ink-3',
  templates: 'text-ink-3',
};

type FolderProps = { folder: LibraryFolder; onOpen: (key: string) => void };

export const FolderRow = ({ folder, onOpen }: FolderProps) => (
  <Row aria-label={`Open folder ${folder.name}`} data-row={folder.key} onOpen={() => onOpen(folder.key)}>
    <td />
    <NameCell>
      <button
        type="button"
        onClick={() => onOpen(folder.key)}
        className="flex max-w-full items-center gap-2.5 text-left"
      >
        <span className="flex h-6 w-11 shrink-0 items-center justify-center">
          <FolderIcon size={18} className={FOLDER_KIND_COLORS[folder.kind]} />
        </span>
        <Name>{folder.name}</Name>
      </button>
    </NameCell>
    <Cell>{folder.label}</Cell>
    <Cell>{folder.owner || '—'}</Cell>
    <Cell>{shortDocumentDate(folder.lastActivity)}</Cell>
    <td className="pr-4">
      <span className="flex items-center justify-end gap-0.5 text-ink-3 text-xs">
        Open
        <ChevronRightIcon size={14} />
      </span>
    </td>
  </Row>
);

export const FolderCard = ({ folder, onOpen }: FolderProps) => (
  <li data-row={folder.key}>
    <ListCard
      title={
        <>
          <FolderIcon size={16} className={`mr-2 inline align-[-2px] ${FOLDER_KIND_COLORS[folder.kind]}`} />
          {folder.name}
        </>
      }
      meta={[folder.label, folder.owner]}
      onClick={() => onOpen(folder.key)}
    />
  </li>
);

export const FolderCrumbs = ({ crumbs, onOpen }: { crumbs: FolderCrumb[]; onOpen: (key: string) => void }) => (
  <nav aria-label="Folder" className="-ml-1.5 flex flex-wrap items-center gap-0.5">
    {crumbs.slice(0, -1).map(({ key, name }) => (
      <Fragment key={key}>
        <button
          type="button"
          onClick={() => onOpen(key)}
          className="h-7 max-w-56 truncate rounded-md px-1.5 text-ink-2 transition-colors hover:bg-press hover:text-ink max-md:h-9"
        >
          {name}
        </button>
        <ChevronRightIcon size={14} className="shrink-0 text-ink-3" />
      </Fragment>
    ))}
    <span aria-current="location" className="min-w-20 flex-1 truncate px-1.5 font-semibold text-ink">
      {crumbs.at(-1)?.name}
    </span>
  </nav>
);
