import { DeleteButton } from '../../kit/Button';
import { type Column, sortByColumns } from '../../kit/list/columns';
import type { RowProps } from '../../kit/list/ListRow';
import { compareTexts, type SortState } from '../../kit/list/sort';
import { RowActions } from '../../kit/pop-ups/RowActions';
import { StatusPill } from '../../kit/StatusPill';
import { canSeeShared, type Viewer } from '../../state/sharing';
import type { PlatformWork } from '../../state/work';
import {
  type ProjectFilters,
  type ProjectRow,
  passesFilters,
  projectRows,
  type WorkInvoice,
  workStatusTone,
} from './project-rows';

// These hooks don't depend on the selection, and 'use memo' makes the React compiler memoize their results.
// Otherwise ticking one row would sort and render all rows again.

const pill = ({ status }: ProjectRow) => <StatusPill tone={workStatusTone(status)}>{status}</StatusPill>;

const COLUMNS: Column<ProjectRow>[] = [
  { key: 'title', label: 'Title', value: ({ name }) => name },
  {
    key: 'client',
    label: 'Client',
    value: ({ client }) => client,
    width: 140,
  },
  { key: 'status', label: 'Status', value: ({ status }) => status, cell: pill, width: 128 },
  {
    key: 'owner',
    label: 'Owner',
    value: ({ owner }) => owner,
    cell: ({ owner }) => (
      <span title={owner} className="block truncate">
        {owner || '—'}
      </span>
    ),
  },
  { key: 'last', label: 'Last edit', value: ({ editedAt }) => editedAt, cell: ({ lastEdit }) => lastEdit, width: 88 },
];

const optionsOf = (labels: string[]) =>
  [...new Set(labels)]
    .filter(Boolean)
    .sort(compareTexts)
    .map((label) => ({ id: label, label }));

/** The rows of the works that the viewer may see, those that pass the filters, and the filters' options. */
export function useShownProjects(
  works: PlatformWork[],
  invoices: readonly WorkInvoice[],
  { id, name }: Viewer,
  filters: ProjectFilters,
  sort: SortState,
) {
  'use memo';
  const visible = works.filter((work) => canSeeShared(work, { id, name }));
  const all = projectRows(visible, invoices);
  const matching = all.filter((row) => passesFilters(row, filters));
  return {
    all,
    shown: sortByColumns(matching, sort, COLUMNS),
    clients: optionsOf(all.map(({ client }) => client)),
    owners: optionsOf(all.map(({ owner }) => owner)),
  };
}

/** The columns, cards and actions of the project rows. */
export function useProjectRows(onOpen: (id: string) => void, onDelete?: (id: string) => void): RowProps<ProjectRow> {
  'use memo';
  const removal = ({ id, canDelete }: ProjectRow) => canDelete && onDelete && { onClick: () => onDelete(id) };
  return {
    columns: COLUMNS,
    nameOf: ({ name }) => name,
    onOpen: ({ id }) => onOpen(id),
    card(row) {
      const remove = removal(row);
      return {
        title: row.name,
        meta: [row.client, row.owner || '—', row.lastEdit],
        status: pill(row),
        actions: remove && <DeleteButton size="sm" aria-label={`Delete ${row.name}`} className="-ml-2" {...remove} />,
      };
    },
    actions(row) {
      const remove = removal(row);
      const actions = [remove && { label: 'Delete', danger: true, ...remove }];
      return <RowActions name={row.name} onOpen={() => onOpen(row.id)} actions={actions} />;
    },
  };
}
