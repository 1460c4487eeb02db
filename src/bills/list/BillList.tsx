import { useState } from 'react';
import { DateFilterMenu } from '../../kit/list/filters/DateFilterMenu';
import { emptyDateFilters, hasDateFilters } from '../../kit/list/filters/date-range';
import { ListFilterBar } from '../../kit/list/filters/ListFilterBar';
import { MultiSelectFilter } from '../../kit/list/filters/MultiSelectFilter';
import { List } from '../../kit/list/List';
import { EmptyState } from '../../kit/states';
import { listCountLabel } from '../../lib/formats/plural';
import { BulkAccessBar } from '../../records/sharing/BulkAccessBar';
import type { BillStatus, PlatformBill } from '../../state/bill';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import type { AccessPatch } from '../../state/sharing';
import { CancelBillRequestModal } from '../request/CancelBillRequestModal';
import { type BillRowActions, useBillRows, useShownBills, useVendorOptions } from './use-bill-rows';
import { type BillView, NO_FILTERS } from './use-bill-view';

const BILL_STATUS_FILTERS = [
  { id: 'Pending', label: 'Pending' },
  { id: 'Needs Review', label: 'Needs review' },
  { id: 'Needs Approval', label: 'Needs approval' },
  { id: 'Ready to Pay', label: 'Ready to pay' },
  { id: 'Payment Processing', label: 'Processing' },
  { id: 'Paid', label: 'Paid' },
] satisfies { id: BillStatus; label: string }[];

type BillListProps = BillRowActions & {
  view: BillView;
  /** The pending requests and the bills. */
  bills: PlatformBill[];
  onRequestCancelled?: () => void;
  accessUser: WorkspaceUser;
  teamMembers: TeamMember[];
  onSaveAccess?: (id: string, patch: AccessPatch) => Promise<unknown>;
};

/** The vendor bills and the requests for them, with search, filters, sorting and a change of access for many. */
export function BillList(props: BillListProps) {
  const { bills, asVendor, getToken, onToast, onSelect, onAction, onOpenCompany, onOpenWork, onRequestCancelled } =
    props;
  const { filters, setFilters, dates, setDates, selected, setSelected, sort, setSortKey } = props.view;
  const [cancelled, setCancelled] = useState<PlatformBill>();
  const actions = { asVendor, getToken, onToast, onSelect, onAction, onOpenCompany, onOpenWork };
  const rows = useBillRows(actions, onRequestCancelled && setCancelled);
  const shown = useShownBills(bills, { ...filters, dates }, sort, rows.columns);
  const vendorOptions = useVendorOptions(bills);

  if (bills.length === 0) return <EmptyState title="No bills" detail="Vendor bills will appear here." />;

  const { statuses, vendors, search } = filters;
  const filter = (changes: Partial<typeof filters>) => setFilters({ ...filters, ...changes });
  const saveAccess = asVendor ? undefined : props.onSaveAccess;
  const all = bills.length;
  return (
    <div className="grid grid-cols-[minmax(0,1fr)] gap-3">
      <ListFilterBar
        inline
        search={search}
        onSearch={(search) => filter({ search })}
        searchPlaceholder="Search vendor, bill #, PO…"
        searchLabel="Search bills"
        filtersActive={statuses.length > 0 || vendors.length > 0 || hasDateFilters(dates) || search.trim() !== ''}
        onClear={() => {
          setFilters(NO_FILTERS);
          setDates(emptyDateFilters());
        }}
        trailing={<span role="status">{listCountLabel(shown.length, all, 'bill')}</span>}
      >
        <MultiSelectFilter
          label="Status"
          options={BILL_STATUS_FILTERS}
          selected={statuses}
          onChange={(statuses) => filter({ statuses })}
        />
        <MultiSelectFilter
          label="Vendor"
          options={vendorOptions}
          selected={vendors}
          onChange={(vendors) => filter({ vendors })}
        />
        <DateFilterMenu documentLabel="Bill date" ranges={dates} onChange={setDates} />
      </ListFilterBar>
      {saveAccess && (
        <BulkAccessBar
          selectedIds={bills.filter(({ id }) => selected.has(id)).map(({ id }) => id)}
          onSelect={setSelected}
          noun="bill"
          user={props.accessUser}
          teamMembers={props.teamMembers}
          applyOne={saveAccess}
          onResult={(summary, { failed }) => onToast(summary, failed.length > 0 ? 'error' : 'info')}
        />
      )}
      {shown.length === 0 ? (
        <EmptyState title="No bills match" detail="Try a different search or clear the filters." />
      ) : (
        <List
          label="Bills"
          rows={shown}
          {...rows}
          sort={sort}
          onSort={setSortKey}
          selected={selected}
          onSelect={saveAccess && setSelected}
        />
      )}
      {cancelled && (
        <CancelBillRequestModal
          target={cancelled}
          getToken={getToken}
          onToast={onToast}
          onCancelled={onRequestCancelled}
          onClose={() => setCancelled(undefined)}
        />
      )}
    </div>
  );
}
