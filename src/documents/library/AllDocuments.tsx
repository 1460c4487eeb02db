import { useEffect, useRef } from 'react';
import type { LibraryDocument } from '../../files/file-api';
import { isFocusLost } from '../../kit/focus';
import { TableHeaderCell } from '../../kit/list/header-cells';
import { matchesQuery } from '../../kit/matches-query';
import { EmptyState } from '../../kit/states';
import { DocumentCard, DocumentRow } from './DocumentRow';
import type { DocumentActions } from './document-cells';
import { filterDocuments } from './filters';
import { FolderCard, FolderCrumbs, FolderRow } from './folder-rows';
import { fillFolderOwners, listFolder, ROOT_FOLDER, searchFolders } from './folders';
import { LibraryTable } from './LibraryTable';
import { MoreOnScroll } from './MoreOnScroll';
import type { LibraryView } from './use-library-view';

type AllDocumentsProps = {
  documents: LibraryDocument[];
  /** The owners of companies, for folders whose documents name none. */
  owners: ReadonlyMap<number, string>;
  view: LibraryView;
  actions: DocumentActions;
  selection: number[];
  onSelect: (id: number, isSelected: boolean) => void;
};

/** The current folder, or with a search or filter the matches from all folders. */
export function AllDocuments({ documents, owners, view, actions, selection, onSelect }: AllDocumentsProps) {
  const { search, signature, attachment, folder, isFiltered, visible } = view;
  const listing = listFolder(documents, folder);
  const found = isFiltered ? filterDocuments(documents, search, signature, attachment) : listing.documents;
  const folders = isFiltered ? foldersFound(documents, view) : listing.folders;
  const shownFolders = fillFolderOwners(folders.slice(0, visible), owners);
  const shown = found.slice(0, visible - shownFolders.length);
  const count = folders.length + found.length;
  const { holder, openFolder } = useFolderFocus(view);

  return (
    <div ref={holder} className="grid grid-cols-[minmax(0,1fr)] gap-2">
      {!isFiltered && folder !== ROOT_FOLDER.key && <FolderCrumbs crumbs={listing.crumbs} onOpen={openFolder} />}
      {count > 0 ? (
        <LibraryTable
          label="Documents"
          head={
            <>
              <TableHeaderCell className="w-11">
                <span className="sr-only">Select</span>
              </TableHeaderCell>
              <TableHeaderCell>Document</TableHeaderCell>
              <TableHeaderCell width="26%">Linked to</TableHeaderCell>
              <TableHeaderCell width="14%">Owner</TableHeaderCell>
            </>
          }
          rows={[
            shownFolders.map((one) => <FolderRow key={one.key} folder={one} onOpen={openFolder} />),
            shown.map((document) => (
              <DocumentRow
                key={document.id}
                isSelected={selection.includes(document.id)}
                document={document}
                actions={actions}
                onSelect={onSelect}
              />
            )),
          ]}
          cards={[
            shownFolders.map((one) => <FolderCard key={one.key} folder={one} onOpen={openFolder} />),
            shown.map((document) => <DocumentCard key={document.id} document={document} actions={actions} />),
          ]}
        />
      ) : (
        <NothingListed isFiltered={isFiltered} />
      )}
      {count > visible && <MoreOnScroll visible={visible} onMore={view.showMore} />}
    </div>
  );
}

const NothingListed = ({ isFiltered }: { isFiltered: boolean }) =>
  isFiltered ? (
    <EmptyState title="No documents match" detail="Try a different search or clear the filters." />
  ) : (
    <EmptyState title="Nothing here yet" detail="Documents linked to this record show up here." />
  );

/** Folders have no signature or link of their own, so only a search without filters finds them. */
function foldersFound(documents: LibraryDocument[], { search, signature, attachment }: LibraryView) {
  if (signature !== 'all' || attachment !== 'all') return [];
  return searchFolders(documents).filter(({ name }) => matchesQuery(search, name));
}

/** Opening a folder removes the pressed row. The focus goes on to the folder that was left, or else to the first row. */
function useFolderFocus({ folder, openFolder }: LibraryView) {
  const holder = useRef<HTMLDivElement>(null);
  const left = useRef<string | null>(null);
  useEffect(() => {
    const list = holder.current;
    if (!list || left.current === null) return;
    const row = list.querySelector(`[data-row="${CSS.escape(left.current)}"]`) ?? list.querySelector('[data-row]');
    left.current = null;
    list.closest('main')?.scrollTo(0, 0);
    if (isFocusLost()) row?.querySelector('button')?.focus();
  });
  return {
    holder,
    openFolder(key: string) {
      left.current = folder;
      openFolder(key);
    },
  };
}
