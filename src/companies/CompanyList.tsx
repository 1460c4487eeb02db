/*
 * Shows a list of companies with a search and filter bar, changes to many at once, and actions for
 * each row. The companies pass through the filters and then the sort, and the result feeds both
 * the table columns and the cards. Filters, sort order, selection and the last outcome live in the
 * `view` that the parent passes in, so this component keeps no state of its own. Changes go out
 * through `actions`, and `onChanged` tells the parent after a contractor change or a bulk result.
 */
import { IconButton } from '../kit/Button';
import { Trash2Icon } from '../kit/icons';
import { ListFilterBar } from '../kit/ListFilterBar';
import { List } from '../kit/list/List';
import { MultiSelectFilter } from '../kit/list/MultiSelectFilter';
import { emptySelection } from '../kit/list/selection';
import { compareTexts } from '../kit/list/sort';
import { RowActions } from '../kit/RowActions';
import { EmptyState } from '../kit/states';
import { BulkAccessBar } from '../records/BulkAccessBar';
import type { PlatformCompany } from '../state/company';
import type { TeamMember, WorkspaceUser } from '../state/data';
import type { CompanyActions } from './company-actions';
import { companyCard, companyColumns, type VendorFacts } from './company-columns';
import { type Audience, companyOwners, matchesFilters, NO_FILTERS, sortCompanies } from './company-rules';
import type { CompanyView } from './use-company-view';

type CompanyListProps = {
  audience: Audience;
  /**
   * The whole list before filtering: the owner choices and the total in the count come from it.
   */
  companies: PlatformCompany[];
  vendorFacts: VendorFacts;
  view: CompanyView;
  user: WorkspaceUser;
  teamMembers: TeamMember[];
  /** The person may change companies. */
  canManage: boolean;
  actions: CompanyActions;
  onDelete: (company: PlatformCompany) => void;
  /**
   * Asked for each row. A false answer leaves the delete action out of both the card and the row
   * menu.
   */
  canDelete: (company: PlatformCompany) => boolean;
  /**
   * While a company has this id, its delete buttons are disabled, so a second press can't start
   * the same deletion again.
   */
  deletingId: string | null;
};

const STATUSES = [
  { id: 'active', label: 'Active' },
  { id: 'inactive', label: 'Inactive' },
] as const;
/**
 * Kept outside the component so that the list gets the same function on each render.
 */
const nameOf = ({ name }: PlatformCompany) => name;

/** Companies of one kind: searched, filtered, sorted, selected and changed many at once. */
export function CompanyList({
  audience,
  companies,
  vendorFacts,
  view,
  user,
  teamMembers,
  canManage,
  actions,
  onDelete,
  canDelete,
  deletingId,
}: CompanyListProps) {
  const { filters, setFilters, sort, setSortKey, selected, setSelected, outcome, setOutcome } = view;
  const { onOpen, onChanged, onSaveAccess, onSaveActive, onSaveContractor } = actions;
  // Filtering makes a new array first, so the sort never works on the `companies` prop itself.
  const shown = sortCompanies(
    companies.filter((company) => matchesFilters(company, filters)),
    sort,
  );
  // Taken from all companies and not from `shown`, so choosing one owner does not remove the
  // others from the choices. Empty names are dropped, and the set keeps each name once.
  const owners = [...new Set(companies.map(companyOwners))].filter(Boolean).sort(compareTexts);
  // A search of spaces alone does not count as narrowing.
  const isNarrowed = filters.statuses.length > 0 || filters.owners.length > 0 || filters.search.trim() !== '';
  // Selecting rows needs the right to manage and at least one bulk change to apply; otherwise both
  // the bar and the selection are left out.
  const canSelect = canManage && Boolean(onSaveAccess || onSaveActive);

  const saveContractor = async ({ id }: PlatformCompany, isContractor: boolean) => {
    // Refused, the box goes back by itself.
    await onSaveContractor?.(id, isContractor).catch(() => {});
    // Runs after a refusal too, because the catch above turns the failure into a normal end.
    onChanged();
  };
  // Shared by the cards and the columns, so both show the same facts. `onContractor` stays
  // undefined unless the person may manage and a saver exists.
  const look = {
    audience,
    ...vendorFacts,
    onContractor: canManage && onSaveContractor ? saveContractor : undefined,
  };
  const card = companyCard(look);
  return (
    <div className="grid grid-cols-[minmax(0,1fr)] gap-3">
      <ListFilterBar
        inline
        search={filters.search}
        onSearch={(search) => setFilters({ ...filters, search })}
        searchPlaceholder="Search company, owner, industry…"
        searchLabel="Search companies"
        filtersActive={isNarrowed}
        onClear={() => setFilters(NO_FILTERS)}
        trailing={countLabel(shown.length, companies.length)}
      >
        <MultiSelectFilter
          label="Status"
          options={STATUSES}
          selected={filters.statuses}
          onChange={(statuses) => setFilters({ ...filters, statuses })}
        />
        <MultiSelectFilter
          label="Owner"
          options={owners.map((name) => ({ id: name, label: name }))}
          selected={filters.owners}
          onChange={(next) => setFilters({ ...filters, owners: next })}
        />
      </ListFilterBar>
      {canSelect && (
        <BulkAccessBar
          selectedIds={[...selected]}
          onClear={() => setSelected(emptySelection())}
          noun="client"
          user={user}
          teamMembers={teamMembers}
          applyOne={onSaveAccess}
          onSetActive={onSaveActive}
          onResult={(summary) => {
            // The summary is stored in the view and shown below the bar, outside the `canSelect`
            // check.
            setOutcome(summary);
            onChanged();
          }}
        />
      )}
      {outcome && (
        <p role="status" className="text-ink-2">
          {outcome}
        </p>
      )}
      {shown.length === 0 ? (
        <EmptyState title="No companies match" detail="Try a different search or clear the filters." />
      ) : (
        <List
          label="Companies"
          rows={shown}
          columns={companyColumns(look)}
          card={(company) => ({
            ...card(company),
            actions: canDelete(company) && (
              <IconButton
                name={`Delete ${company.name}`}
                disabled={company.id === deletingId}
                onClick={() => onDelete(company)}
                className="-my-1 size-7"
              >
                <Trash2Icon size={14} />
              </IconButton>
            ),
          })}
          nameOf={nameOf}
          sort={sort}
          onSort={setSortKey}
          selected={selected}
          onSelect={canSelect ? setSelected : undefined}
          onOpen={({ id }) => onOpen(id)}
          actions={(company) => (
            <RowActions
              name={company.name}
              onOpen={() => onOpen(company.id)}
              actions={[
                canDelete(company) && {
                  label: company.id === deletingId ? 'Deleting…' : 'Delete',
                  onClick: () => onDelete(company),
                  danger: true,
                  disabled: company.id === deletingId,
                },
              ]}
            />
          )}
        />
      )}
    </div>
  );
}

/**
 * Gives "3 of 12" when something is hidden, else "12 companies" or "1 company"; an empty list
 * reads "0 companies". It may stand below its use because it is called only at render, after the
 * module has loaded.
 */
const countLabel = (shown: number, all: number) =>
  shown < all ? `${shown} of ${all}` : `${all} ${all === 1 ? 'company' : 'companies'}`;
