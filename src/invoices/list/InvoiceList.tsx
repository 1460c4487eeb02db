import { Suspense, useState } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { late } from '../../kit/late';
import { DateFilterMenu } from '../../kit/list/filters/DateFilterMenu';
import { emptyDateFilters } from '../../kit/list/filters/date-range';
import { ListFilterBar } from '../../kit/list/filters/ListFilterBar';
import { MultiSelectFilter } from '../../kit/list/filters/MultiSelectFilter';
import { List } from '../../kit/list/List';
import type { ShowNotice } from '../../kit/pop-ups/Notice';
import { EmptyState, LoadingState } from '../../kit/states';
import { listCountLabel } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import { BulkAccessBar } from '../../records/sharing/BulkAccessBar';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { isLiveId, liveNumber } from '../../state/ids';
import type { PlatformInvoice } from '../../state/invoice';
import type { AccessPatch } from '../../state/sharing';
import { putInvoiceAccess } from '../invoice-api';
import { INVOICE_STATUS_FILTERS, type InvoiceFilter, isNarrowed } from './invoice-filters';
import { type InvoiceRowActions, useClientOptions, useInvoiceRows, useShownInvoices } from './use-invoice-rows';
import type { InvoiceView } from './use-invoice-view';

const ReportDialog = late(async () => (await import('./InvoiceStatusReportDialog')).InvoiceStatusReportDialog);

type InvoiceListProps = InvoiceRowActions & {
  /** The invoices that the person may see. */
  invoices: PlatformInvoice[];
  /** The default template's currency, which the report's sums prefer. */
  usualCurrency: string;
  loading?: boolean;
  view: InvoiceView;
  filter: InvoiceFilter[];
  onFilter: (filter: InvoiceFilter[]) => void;
  /** Without `getToken`, there is no report and no change of access. */
  getToken?: TokenGetter;
  accessUser: WorkspaceUser;
  teamMembers: TeamMember[];
  onToast: ShowNotice;
  onAccessChanged: () => void;
};

const STATUS_OPTIONS = INVOICE_STATUS_FILTERS.map((id) => ({ id, label: id }));

async function saveAccess(id: string, patch: AccessPatch, getToken: TokenGetter) {
  if (!isLiveId(id)) throw new Error('This invoice cannot be updated here');
  await putInvoiceAccess(liveNumber(id), patch, getToken);
}

/** The customer invoices, with search, filters, sorting, a change of access for many, and the status report. */
export function InvoiceList(props: InvoiceListProps) {
  const { invoices, loading, filter, onFilter, getToken, onToast, onAccessChanged } = props;
  const { canManage, onSelect, onDelete, onOpenCompany, onOpenWork } = props;
  const { search, setSearch, clients, setClients, dates, setDates, selected, setSelected, sort, setSortKey } =
    props.view;
  const [isReportOpen, setIsReportOpen] = useState(false);
  const filters = { statuses: filter, clients, dates, search };
  const clientOptions = useClientOptions(invoices);
  const rows = useInvoiceRows({ canManage, onSelect, onDelete, onOpenCompany, onOpenWork });
  const shown = useShownInvoices(invoices, filters, sort, rows.columns);

  if (loading) return <LoadingState label="Loading invoices…" />;
  if (invoices.length === 0) return <EmptyState title="No invoices" detail="Customer invoices will appear here." />;

  const clear = () => {
    setSearch('');
    setClients([]);
    setDates(emptyDateFilters());
    onFilter([]);
  };
  // The selection includes invoices hidden by a filter, but not deleted ones.
  const selectedIds = selected.size > 0 ? invoices.filter(({ id }) => selected.has(id)).map(({ id }) => id) : [];
  return (
    <div className="grid grid-cols-[minmax(0,1fr)] gap-3">
      <ListFilterBar
        inline
        search={search}
        onSearch={setSearch}
        searchPlaceholder="Search customer, reference, milestone…"
        searchLabel="Search invoices"
        filtersActive={isNarrowed(filters)}
        onClear={clear}
        trailing={
          <div className="flex items-center justify-between gap-3 max-sm:flex-row-reverse">
            {getToken && (
              <SecondaryButton onPointerEnter={ReportDialog.fetch} onClick={() => setIsReportOpen(true)}>
                Generate report
              </SecondaryButton>
            )}
            <span role="status">{listCountLabel(shown.length, invoices.length, 'invoice')}</span>
          </div>
        }
      >
        <MultiSelectFilter label="Status" options={STATUS_OPTIONS} selected={filter} onChange={onFilter} />
        <MultiSelectFilter label="Client" options={clientOptions} selected={clients} onChange={setClients} />
        <DateFilterMenu documentLabel="Invoice date" ranges={dates} onChange={setDates} />
      </ListFilterBar>
      {canManage && getToken && (
        <BulkAccessBar
          selectedIds={selectedIds}
          onSelect={setSelected}
          noun="invoice"
          user={props.accessUser}
          teamMembers={props.teamMembers}
          applyOne={(id, patch) => saveAccess(id, patch, getToken)}
          onResult={(summary, { updated, failed }) => {
            onToast(summary, failed.length > 0 ? 'error' : 'info');
            if (updated > 0) onAccessChanged();
          }}
        />
      )}
      {shown.length === 0 ? (
        <EmptyState title="No invoices match" detail="Try a different search or clear the filters." />
      ) : (
        <List
          label="Invoices"
          rows={shown}
          {...rows}
          sort={sort}
          onSort={setSortKey}
          selected={selected}
          onSelect={canManage && getToken ? setSelected : undefined}
        />
      )}
      {isReportOpen && getToken && (
        <Suspense>
          <ReportDialog
            filters={filters}
            invoices={shown}
            usualCurrency={props.usualCurrency}
            getToken={getToken}
            onClose={() => setIsReportOpen(false)}
            onToast={onToast}
            onSelect={(id) => {
              setIsReportOpen(false);
              onSelect(id);
            }}
          />
        </Suspense>
      )}
    </div>
  );
}
