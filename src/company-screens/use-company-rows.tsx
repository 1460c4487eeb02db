/*
 * Prepares the company list for rendering. One hook narrows the companies to an audience, then to
 * those that pass the filters, and sorts them; the other builds the columns, the card, the open
 * handler and the menu that a row needs. Card and menu share one deletion state, so a deletion
 * started in either shows as busy in both.
 */
import {
  type Audience,
  type CompanyFilters,
  companyOwners,
  isOfAudience,
  matchesFilters,
  sortCompanies,
} from '../companies/company-rules';
import { IconButton } from '../kit/Button';
import { Trash2Icon } from '../kit/icons';
import type { Column } from '../kit/list/columns';
import type { RowProps } from '../kit/list/ListRow';
import { compareTexts, type SortState } from '../kit/list/sort';
import { RowActions } from '../kit/pop-ups/RowActions';
import type { PlatformCompany } from '../state/company';
import type { CompanyActions } from './company-actions';
import { companyCard, companyColumns, type VendorFacts } from './company-columns';
import type { Deleting } from './use-deleting';

// These hooks don't depend on the selection, and 'use memo' makes the React compiler memoize their results.
// Otherwise ticking one row would sort and render all rows again.

/** The companies of one audience, and those that pass the filters. */
export function useShownCompanies(
  companies: PlatformCompany[],
  audience: Audience,
  filters: CompanyFilters,
  sort: SortState,
  columns: readonly Column<PlatformCompany>[],
) {
  'use memo';
  // The count and the owners come from this list, before the filters apply. Choosing one owner
  // therefore doesn't remove the others from the choice. Duplicate and empty owners are dropped.
  const listed = companies.filter((company) => isOfAudience(audience, company));
  const matching = listed.filter((company) => matchesFilters(company, filters));
  return {
    count: listed.length,
    owners: [...new Set(listed.map(companyOwners))].filter(Boolean).sort(compareTexts),
    shown: sortCompanies(matching, sort, columns),
  };
}

type CompanyRows = {
  audience: Audience;
  vendorFacts: VendorFacts;
  canManage: boolean;
  actions: CompanyActions;
  deleting: Deleting;
};

/**
 * Defined outside the hook, so it is the same function on every render.
 */
const nameOf = ({ name }: PlatformCompany) => name;

/** The columns, cards and actions of the company rows. */
export function useCompanyRows({
  audience,
  vendorFacts,
  canManage,
  actions: { onOpen, onLiveCompaniesChanged, onSaveContractor },
  deleting: { deletingId, canDelete, deleteCompanyRecord },
}: CompanyRows): RowProps<PlatformCompany> {
  'use memo';
  // The reload runs after a refusal as well as after a success, because the rejection is swallowed
  // before it.
  const saveContractor = async ({ id }: PlatformCompany, isContractor: boolean) => {
    // If the server refuses, the action rolls the checkbox back.
    await onSaveContractor?.(id, isContractor).catch(() => {});
    onLiveCompaniesChanged();
  };
  // `onContractor` stays undefined unless the person may manage companies and a save action
  // exists.
  const look = {
    audience,
    ...vendorFacts,
    onContractor: canManage && onSaveContractor ? saveContractor : undefined,
    onOpenChecklist: (id: string) => onOpen(id, 'documents'),
  };
  // Called once for all rows; the function it returns is then applied to each company.
  const card = companyCard(look);
  return {
    columns: companyColumns(look),
    // `actions` is placed after the spread, so it replaces any `actions` that the card brings
    // along. It is `false` for a company that can't be deleted.
    card: (company) => ({
      ...card(company),
      actions: canDelete(company) && (
        <IconButton
          name={`Delete ${company.name}`}
          disabled={company.id === deletingId}
          onClick={() => deleteCompanyRecord(company)}
          className="-my-1 -mr-1.5 -ml-3 size-7"
        >
          <Trash2Icon size={14} />
        </IconButton>
      ),
    }),
    nameOf,
    onOpen: ({ id }) => onOpen(id),
    actions: (company) => (
      <RowActions
        name={company.name}
        onOpen={() => onOpen(company.id)}
        actions={[
          canDelete(company) && {
            label: company.id === deletingId ? 'Deleting…' : 'Delete',
            // Only the row being deleted is disabled. A click on another row meanwhile does
            // nothing, since `deleteCompanyRecord` returns early while a deletion is running.
            onClick: () => deleteCompanyRecord(company),
            danger: true,
            disabled: company.id === deletingId,
          },
        ]}
      />
    ),
  };
}
