import { type Audience, NO_FILTERS } from '../companies/company-rules';
import { ListFilterBar } from '../kit/list/filters/ListFilterBar';
import { MultiSelectFilter } from '../kit/list/filters/MultiSelectFilter';
import { List } from '../kit/list/List';
import { EmptyState } from '../kit/states';
import { listCountLabel } from '../lib/formats/plural';
import { BulkAccessBar } from '../records/sharing/BulkAccessBar';
import type { PlatformCompany } from '../state/company';
import type { TeamMember, WorkspaceUser } from '../state/data';
import type { CompanyActions } from './company-actions';
import type { VendorFacts } from './company-columns';
import { useCompanyRows, useShownCompanies } from './use-company-rows';
import type { CompanyView } from './use-company-view';
import type { Deleting } from './use-deleting';

type CompanyListProps = {
  audience: Audience;
  /** All companies, before filtering by `audience`. */
  companies: PlatformCompany[];
  vendorFacts: VendorFacts;
  view: CompanyView;
  user: WorkspaceUser;
  teamMembers: TeamMember[];
  /** Whether the person may edit companies. */
  canManage: boolean;
  actions: CompanyActions;
  deleting: Deleting;
};

const STATUSES = [
  { id: 'active', label: 'Active' },
  { id: 'inactive', label: 'Inactive' },
] as const;

/** The table of clients or vendors, with search, filters, sorting and bulk actions. */
export function CompanyList({
  audience,
  companies,
  vendorFacts,
  view,
  user,
  teamMembers,
  canManage,
  actions,
  deleting,
}: CompanyListProps) {
  const { filters, setFilters, sort, setSortKey, selected, setSelected, outcome, setOutcome } = view;
  const { onLiveCompaniesChanged, onSaveAccess, onSaveActive } = actions;
  const rows = useCompanyRows({ audience, vendorFacts, canManage, actions, deleting });
  const { count, owners, shown } = useShownCompanies(companies, audience, filters, sort, rows.columns);
  const isNarrowed = filters.statuses.length > 0 || filters.owners.length > 0 || filters.search.trim() !== '';
  // The selection includes companies hidden by a filter, but not deleted ones.
  const selectedIds = companies.filter(({ id }) => selected.has(id)).map(({ id }) => id);
  const canSelect = canManage && Boolean(onSaveAccess || onSaveActive);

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
        trailing={listCountLabel(shown.length, count, 'company', 'companies')}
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
          selectedIds={selectedIds}
          onSelect={setSelected}
          noun="client"
          user={user}
          teamMembers={teamMembers}
          applyOne={onSaveAccess}
          onSetActive={onSaveActive}
          onResult={(summary) => {
            setOutcome(summary);
            onLiveCompaniesChanged();
          }}
        />
      )}
      {outcome && (
        <p role="alert" className="text-ink-2">
          {outcome}
        </p>
      )}
      {shown.length === 0 ? (
        <EmptyState title="No companies match" detail="Try a different search or clear the filters." />
      ) : (
        <List
          label="Companies"
          rows={shown}
          {...rows}
          sort={sort}
          onSort={setSortKey}
          selected={selected}
          onSelect={canSelect ? setSelected : undefined}
        />
      )}
    </div>
  );
}
