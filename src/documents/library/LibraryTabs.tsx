import type { ComponentProps } from 'react';
import { FilterChips } from '../../kit/fields/choices';
import { ListFilterBar } from '../../kit/list/filters/ListFilterBar';
import { Tabs } from '../../kit/Tabs';
import { AllDocuments } from './AllDocuments';
import { SignatureHistory } from './batches/SignatureHistory';
import { SIGNATURE_FILTER_CHIPS } from './filters';

type LibraryTabsProps = ComponentProps<typeof AllDocuments> & { onOpenBatch: (key: string) => void };

/** The library's two lists under the search and filters that they share. */
export function LibraryTabs({ onOpenBatch, ...list }: LibraryTabsProps) {
  const { documents, view, actions } = list;
  const sent = documents.filter(({ signature_batch_id }) => signature_batch_id != null);
  const sendCount = new Set(sent.map(({ signature_batch_id }) => signature_batch_id)).size;
  return (
    <div className="grid grid-cols-[minmax(0,1fr)] gap-3">
      <div className="*:px-1.5">
        <Tabs
          label="Documents"
          active={view.tab}
          onTab={view.setTab}
          tabs={[
            { id: 'all', label: 'All documents', count: documents.length },
            { id: 'history', label: 'E-signature history', count: sendCount },
          ]}
        />
      </div>
      <ListFilterBar
        inline
        search={view.search}
        onSearch={view.setSearch}
        searchPlaceholder="Search by name, client or vendor"
        searchLabel="Search documents"
        filtersActive={view.isFiltered}
        onClear={view.clear}
      >
        <FilterChips options={SIGNATURE_FILTER_CHIPS} value={view.chip} onChange={view.chooseChip} />
      </ListFilterBar>
      {view.tab === 'all' ? (
        <AllDocuments {...list} />
      ) : (
        <>
          <p className="text-ink-3 max-lg:hidden">
            Every send for e-signature, newest first. One send can hold several documents.
          </p>
          <SignatureHistory sent={sent} view={view} actions={actions} onOpenBatch={onOpenBatch} />
        </>
      )}
    </div>
  );
}
