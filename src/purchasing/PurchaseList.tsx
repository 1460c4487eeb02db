/*
 * Draws a list of purchases with a search, a status filter and a menu on each row, plus the drawer
 * of the chosen row. `PurchaseKind` carries what differs between orders and requests, so the
 * component itself only filters, selects and passes actions on. The search and the status filter
 * are local state, while the selection belongs either to the parent or to this component. The open
 * record is looked up in `rows` by its id on each render, so the drawer follows new data and goes
 * away when its row does.
 */
import { type ReactNode, useState } from 'react';
import { SegmentedControl } from '../kit/fields/choices';
import type { Column } from '../kit/list/columns';
import { ListFilterBar } from '../kit/list/filters/ListFilterBar';
import { List } from '../kit/list/List';
import type { RowProps } from '../kit/list/ListRow';
import { type ListLoad, ListStates } from '../kit/list/ListStates';
import { matchesQuery } from '../kit/matches-query';
import { RowActions } from '../kit/pop-ups/RowActions';
import { SectionTitle } from '../kit/SectionTitle';
import { EmptyState } from '../kit/states';
import type { RecordAction } from '../records/record-action';
import type { PlatformData } from '../state/data';
import type { AccessPatch, Shared } from '../state/sharing';

/** The inputs that both purchase lists hand on to their drawers. */
export type PurchaseInputs = {
  data: Pick<PlatformData, 'purchaseOrders' | 'purchaseRequests' | 'user' | 'teamMembers'>;
  onOpenWork: (workId: string) => void;
  onAction: (action: RecordAction) => void;
  /**
   * Optional: without it, the drawer shows no button for managing access.
   */
  onSaveAccess?: (id: string, patch: AccessPatch) => unknown;
};

export type PurchaseListProps = PurchaseInputs & {
  load?: ListLoad;
  /** The record whose drawer is open. Without `selectedId`, the list keeps its own selection. */
  selectedId?: string | null;
  /**
   * Receives null when the drawer closes. It replaces the local setter, so pass it together with
   * `selectedId`; the list no longer records the choice itself.
   */
  onSelect?: (id: string | null) => void;
};

/**
 * The action goes to `onAction` unchanged. `danger` is handed on to the row's menu, while the
 * drawer reads just the label and the action.
 */
export type PurchaseStep = { label: string; action: RecordAction; danger?: boolean };

/** What tells the list of orders from the list of requests. */
export type PurchaseKind<Row> = {
  title: string;
  subtitle: string;
  /** The singular noun, such as "purchase order". */
  noun: string;
  emptyDetail: string;
  searchPlaceholder: string;
  /** The statuses that the filter offers. */
  statuses: string[];
  /**
   * Compared with the chosen filter by strict equality, so it must return the same strings that
   * `statuses` holds.
   */
  statusOf: (row: Row) => string;
  searchedTexts: (row: Row) => string[];
  nameOf: (row: Row) => string;
  columns: Column<Row>[];
  /** The entries of a row's menu after "Open". */
  menuSteps: (row: Row) => (PurchaseStep | false | undefined)[];
};

type Props<Row> = Pick<PurchaseListProps, 'load' | 'selectedId' | 'onSelect' | 'onAction'> & {
  kind: PurchaseKind<Row>;
  rows: Row[];
  card: RowProps<Row>['card'];
  /**
   * The second argument closes the drawer by selecting null.
   */
  drawer: (row: Row, onClose: () => void) => ReactNode;
};

/** A searchable list of purchases, with the drawer of the selected one. */
export function PurchaseList<Row extends Shared & { id: string }>(props: Props<Row>) {
  const { kind, rows, card, drawer, load = 'ready', selectedId, onSelect, onAction } = props;
  const [search, setSearch] = useState('');
  const [status, setStatus] = useState('all');
  const [ownId, setOwnId] = useState<string | null>(null);
  const select = onSelect ?? setOwnId;
  // Undefined means that the parent does not control the selection, while null is a controlled
  // value meaning that no drawer is open. `??` would treat both alike and bring back `ownId` after
  // the parent had closed the drawer.
  const openId = selectedId === undefined ? ownId : selectedId;
  // Searched in `rows` and not in `shown`, so that a filter which hides the row does not close its
  // open drawer.
  const open = rows.find(({ id }) => id === openId);
  const shown = rows.filter(
    (row) => (status === 'all' || kind.statusOf(row) === status) && matchesQuery(search, ...kind.searchedTexts(row)),
  );
  // The plural is the noun with an "s", so a kind needs a noun that forms its plural this way.
  const plural = `${kind.noun}s`;
  // One row reads "1 purchase order", while none reads "0 purchase orders". Once a filter hides
  // rows, the result label switches to the form "2 of 5 purchase orders".
  const total = `${rows.length} ${rows.length === 1 ? kind.noun : plural}`;

  return (
    <>
      <SectionTitle title={kind.title} subtitle={kind.subtitle} />
      <ListStates load={load} noun={plural} isEmpty={rows.length === 0} emptyDetail={kind.emptyDetail}>
        <div className="grid grid-cols-[minmax(0,1fr)] gap-3">
          <ListFilterBar
            inline
            search={search}
            onSearch={setSearch}
            searchPlaceholder={kind.searchPlaceholder}
            searchLabel={`Search ${plural}`}
            filtersActive={status !== 'all' || search.trim() !== ''}
            onClear={() => {
              // Both have to be reset, since either one alone is enough to mark the filters as
              // active.
              setSearch('');
              setStatus('all');
            }}
            resultLabel={shown.length < rows.length ? `${shown.length} of ${rows.length} ${plural}` : total}
          >
            <SegmentedControl
              options={[{ id: 'all', label: 'All' }, ...kind.statuses.map((id) => ({ id, label: id }))]}
              value={status}
              onChange={setStatus}
            />
          </ListFilterBar>
          {shown.length === 0 ? (
            <EmptyState title={`No ${plural} match`} detail="Try a different search or clear the filters." />
          ) : (
            <List
              label={kind.title}
              rows={shown}
              columns={kind.columns}
              card={card}
              nameOf={kind.nameOf}
              onOpen={({ id }) => select(id)}
              actions={(row) => (
                <RowActions
                  name={kind.nameOf(row)}
                  onOpen={() => select(row.id)}
                  actions={kind.menuSteps(row).map((step) => step && { ...step, onClick: () => onAction(step.action) })}
                />
              )}
            />
          )}
        </div>
      </ListStates>
      {open && drawer(open, () => select(null))}
    </>
  );
}
