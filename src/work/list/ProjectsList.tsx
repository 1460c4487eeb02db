import { Suspense } from 'react';
import { PrimaryButton } from '../../kit/Button';
import { PlusIcon } from '../../kit/icons';
import { late } from '../../kit/late';
import { ListFilterBar } from '../../kit/list/filters/ListFilterBar';
import { MultiSelectFilter } from '../../kit/list/filters/MultiSelectFilter';
import { List } from '../../kit/list/List';
import { type ListLoad, ListStates } from '../../kit/list/ListStates';
import { SectionTitle } from '../../kit/SectionTitle';
import { EmptyState, LoadingState } from '../../kit/states';
import { Tabs } from '../../kit/Tabs';
import { listCountLabel } from '../../lib/formats/plural';
import type { PurchaseListProps } from '../../purchasing/PurchaseList';
import { BulkAccessBar } from '../../records/sharing/BulkAccessBar';
import { useViewer } from '../../records/use-viewer';
import type { PlatformData } from '../../state/data';
import type { AccessPatch } from '../../state/sharing';
import type { WorkStatus } from '../work-status';
import { NO_PROJECT_FILTERS, type WorkInvoice } from './project-rows';
import { useProjectRows, useShownProjects } from './use-project-rows';
import type { ProjectView } from './use-project-view';
import { WorkStatusHelp } from './WorkStatusHelp';

const PurchaseOrdersList = late(async () => (await import('../../purchasing/PurchaseOrdersList')).PurchaseOrdersList);
const PurchaseRequestsList = late(
  async () => (await import('../../purchasing/PurchaseRequestsList')).PurchaseRequestsList,
);

const TABS = [
  { id: 'work', label: 'Projects' },
  { id: 'purchase_orders', label: 'Purchase Orders' },
  { id: 'purchase_requests', label: 'Purchase Requests' },
] as const;
type TabId = (typeof TABS)[number]['id'];

const STATUSES = (
  [
    'Accepted',
    'In progress',
    'Completed',
    'Agreements',
    'Proposal',
    'In review',
    'Changes requested',
    'Denied',
  ] satisfies WorkStatus[]
).map((id): { id: string; label: string } => ({ id, label: id }));

type ProjectsListProps = {
  view: ProjectView;
  data: PurchaseListProps['data'] & Pick<PlatformData, 'works'>;
  /** The workspace's capabilities decide which purchase tabs exist. Without `workspace`, both do. */
  workspace?: PlatformData['workspace'];
  invoices: readonly WorkInvoice[];
  /** How far the works have loaded. */
  load: ListLoad;
  tab: TabId;
  onTab?: (tab: TabId) => void;
  onOpenWork: (id: string) => void;
  onCreateWork?: () => void;
  onDeleteWork?: (id: string) => void;
  /** With `onSaveWorkAccess`, rows can be selected. It rejects when a work's access was not saved. */
  onSaveWorkAccess?: (id: string, patch: AccessPatch) => unknown;
  onToast?: (message: string, tone: 'info' | 'error') => void;
  purchaseOrdersLoad?: ListLoad;
  selectedPurchaseOrderId?: string | null;
  onSelectPurchaseOrder?: PurchaseListProps['onSelect'];
  onPurchaseOrderAction: PurchaseListProps['onAction'];
  onSavePurchaseOrderAccess?: PurchaseListProps['onSaveAccess'];
  purchaseRequestsLoad?: ListLoad;
  selectedPurchaseRequestId?: string | null;
  onSelectPurchaseRequest?: PurchaseListProps['onSelect'];
  onPurchaseRequestAction: PurchaseListProps['onAction'];
  onSavePurchaseRequestAccess?: PurchaseListProps['onSaveAccess'];
};

/** The list of projects, with tabs that lead to the purchase lists. */
export function ProjectsList(props: ProjectsListProps) {
  const { data, workspace, invoices, load, onTab, onOpenWork, onCreateWork, onSaveWorkAccess, onToast } = props;
  const { filters, setFilters, selected, setSelected, sort, setSortKey } = props.view;
  const viewer = useViewer(data.user, data.teamMembers);
  const { all, shown, clients, owners } = useShownProjects(data.works, invoices, viewer, filters, sort);
  const rows = useProjectRows(onOpenWork, props.onDeleteWork);

  const tabs = TABS.filter(({ id }) => id === 'work' || !workspace || workspace.capabilities[id]);
  const tab = tabs.some(({ id }) => id === props.tab) ? props.tab : 'work';
  const filter = (field: 'statuses' | 'clients' | 'owners') => ({
    selected: filters[field],
    onChange: (chosen: string[]) => setFilters({ ...filters, [field]: chosen }),
  });
  const { search, ...choices } = filters;

  const projects = (
    <>
      <SectionTitle
        title="Projects"
        subtitle="Jobs in progress for your companies"
        action={
          onCreateWork && (
            <PrimaryButton onClick={() => onCreateWork()}>
              <PlusIcon size={14} />
              New project
            </PrimaryButton>
          )
        }
      />
      <ListStates
        load={load}
        noun="projects"
        isEmpty={all.length === 0}
        emptyDetail="Projects you start for a company will show up here."
      >
        <div className="grid grid-cols-[minmax(0,1fr)] gap-3">
          <ListFilterBar
            inline
            search={search}
            onSearch={(typed) => setFilters({ ...filters, search: typed })}
            searchPlaceholder="Search title, client, owner…"
            searchLabel="Search projects"
            filtersActive={search.trim() !== '' || Object.values(choices).some((chosen) => chosen.length > 0)}
            onClear={() => setFilters(NO_PROJECT_FILTERS)}
            trailing={listCountLabel(shown.length, all.length, 'job')}
          >
            <MultiSelectFilter label="Status" options={STATUSES} {...filter('statuses')} />
            <MultiSelectFilter label="Client" options={clients} {...filter('clients')} />
            <MultiSelectFilter label="Owner" options={owners} {...filter('owners')} />
            <WorkStatusHelp />
          </ListFilterBar>
          {onSaveWorkAccess && (
            <BulkAccessBar
              // The selection includes works hidden by a filter, but not deleted ones.
              selectedIds={all.filter(({ id }) => selected.has(id)).map(({ id }) => id)}
              onSelect={setSelected}
              noun="work"
              user={data.user}
              teamMembers={data.teamMembers}
              applyOne={onSaveWorkAccess}
              onResult={(summary, { failed }) => onToast?.(summary, failed.length > 0 ? 'error' : 'info')}
            />
          )}
          {shown.length === 0 ? (
            <EmptyState title="No projects match" detail="Try a different search or clear the filters." />
          ) : (
            <List
              label="Projects"
              rows={shown}
              {...rows}
              sort={sort}
              onSort={setSortKey}
              selected={selected}
              onSelect={onSaveWorkAccess && setSelected}
            />
          )}
        </div>
      </ListStates>
    </>
  );

  return (
    <div className="grid grid-cols-[minmax(0,1fr)] gap-4">
      {onTab && tabs.length > 1 && <Tabs label="Projects and purchases" tabs={tabs} active={tab} onTab={onTab} />}
      {tab === 'work' && projects}
      <Suspense fallback={<LoadingState label="Loading…" />}>
        {tab === 'purchase_orders' && (
          <PurchaseOrdersList
            data={data}
            onOpenWork={onOpenWork}
            load={props.purchaseOrdersLoad}
            selectedId={props.selectedPurchaseOrderId}
            onSelect={props.onSelectPurchaseOrder}
            onAction={props.onPurchaseOrderAction}
            onSaveAccess={props.onSavePurchaseOrderAccess}
          />
        )}
        {tab === 'purchase_requests' && (
          <PurchaseRequestsList
            data={data}
            onOpenWork={onOpenWork}
            load={props.purchaseRequestsLoad}
            selectedId={props.selectedPurchaseRequestId}
            onSelect={props.onSelectPurchaseRequest}
            onAction={props.onPurchaseRequestAction}
            onSaveAccess={props.onSavePurchaseRequestAccess}
          />
        )}
      </Suspense>
    </div>
  );
}
