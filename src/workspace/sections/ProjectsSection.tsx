/*
 * Shows one of three things: the open work, a loading record while that work's list is on its way,
 * or the list of projects. The workspace state decides which, so a press in the list only changes
 * the place, and the section redraws from there. The view of the list is created above that choice
 * and handed down. The list gets its data and load states from the same workspace, and its
 * callbacks pass the shared handle on to the actions.
 */
import { Suspense, useEffect } from 'react';
import { late } from '../../kit/late';
import type { ListLoad } from '../../kit/list/ListStates';
import { LoadingRecord } from '../../records/page/LoadingRecord';
import { useListPlace } from '../../records/page/use-list-place';
import type { RecordAction } from '../../records/record-action';
import { ProjectsList } from '../../work/list/ProjectsList';
import { type ProjectView, useProjectView } from '../../work/list/use-project-view';
import { runRecordAction, savePurchaseOrderAccess, savePurchaseRequestAccess } from '../actions/record-actions';
import { deleteWorkWithConfirm, mayManageWorks, saveWorkAccess } from '../actions/works';
import { afterFirstLists } from '../lists/after-first-lists';
import { FailedLists } from '../lists/FailedLists';
import { reload } from '../lists/loader';
import { isArriving, openWorkShown } from '../lists/shown';
import { showNotice } from '../notice';
import { go } from '../place/go';
import { openWork } from '../place/steps';
import type { ListName } from '../state';
import { useHandle, useWorkspace } from '../workspace';

const OpenWork = late(async () => (await import('./OpenWork')).OpenWork);

export function ProjectsSection() {
  const work = useWorkspace(openWorkShown);
  // True while the place names a work and the list of works is still arriving. Without it, a link
  // to a work would show the whole list first and then jump to the work.
  const isAwaited = useWorkspace((state) => state.place.openWorkId !== null && isArriving(state, 'works'));
  // Called here and not in Projects, because Projects unmounts while a work is open and any state
  // of the hook would be lost with it.
  const view = useProjectView();
  const holder = useListPlace(work?.id ?? null);
  const w = useHandle();
  // Fetches the code of the work page ahead of the first press. What afterFirstLists returns
  // becomes the effect's cleanup.
  useEffect(() => afterFirstLists(w, () => void OpenWork.fetch()), [w]);
  const loading = <LoadingRecord title="Project" label="Loading work…" />;
  function screen() {
    if (work) {
      return (
        <Suspense fallback={loading}>
          <OpenWork work={work} />
        </Suspense>
      );
    }
    return isAwaited ? loading : <Projects view={view} />;
  }
  return (
    <div ref={holder} className="flex flex-1 flex-col">
      {screen()}
    </div>
  );
}

/**
 * Turns the state of one list into what the list screens expect. Arriving is tested before
 * failure, so a list that is being fetched again shows as loading and not with its earlier
 * failure. The retry reloads only this list.
 */
function useListLoad(name: ListName): ListLoad {
  const w = useHandle();
  const isLoading = useWorkspace((state) => isArriving(state, name));
  const list = useWorkspace(({ lists }) => lists[name]);
  if (isLoading) return 'loading';
  return list.state === 'failed' ? { failed: list.why, onRetry: () => reload(w, name) } : 'ready';
}

function Projects({ view }: { view: ProjectView }) {
  const w = useHandle();
  const { user, teamMembers, workspace } = useWorkspace(({ data }) => data);
  const works = useWorkspace(({ lists }) => lists.works.value);
  const purchaseOrders = useWorkspace(({ lists }) => lists.purchaseOrders.value);
  const purchaseRequests = useWorkspace(({ lists }) => lists.purchaseRequests.value);
  const place = useWorkspace((state) => state.place);
  // Without this right, creating a work and saving its access are passed as undefined instead of
  // as handlers.
  const canManage = useWorkspace(mayManageWorks);
  const onAction = (action: RecordAction) => runRecordAction(w, action);
  // The warning about invoices needs at least one work, since without works there are no statuses
  // to doubt. The hooks called inside the props of ProjectsList are sound only because that
  // element is drawn on every render; putting it behind a condition would change the order of
  // hooks. A change of tab clears both selected ids, so an order opened under one tab is not still
  // open under another.
  return (
    <>
      {works.length > 0 && (
        <FailedLists lists={['invoices']} title="Statuses may be wrong without the invoices" className="mb-4" />
      )}
      <ProjectsList
        view={view}
        data={{ user, teamMembers, works, purchaseOrders, purchaseRequests }}
        workspace={workspace}
        invoices={useWorkspace(({ lists }) => lists.invoices.value)}
        load={useListLoad('works')}
        tab={place.ordersTab}
        onTab={(ordersTab) => go(w, { ordersTab, selectedPurchaseOrderId: null, selectedPurchaseRequestId: null })}
        onOpenWork={(id) => go(w, openWork(id))}
        onCreateWork={canManage ? () => w.setState({ createDialog: 'work-guided' }) : undefined}
        onDeleteWork={(id) => deleteWorkWithConfirm(w, id)}
        onSaveWorkAccess={canManage ? (id, patch) => saveWorkAccess(w, id, patch) : undefined}
        onToast={(message, tone) => showNotice(w, message, tone)}
        purchaseOrdersLoad={useListLoad('purchaseOrders')}
        selectedPurchaseOrderId={place.selectedPurchaseOrderId}
        onSelectPurchaseOrder={(selectedPurchaseOrderId) => go(w, { selectedPurchaseOrderId })}
        onPurchaseOrderAction={onAction}
        onSavePurchaseOrderAccess={(id, patch) => savePurchaseOrderAccess(w, id, patch)}
        purchaseRequestsLoad={useListLoad('purchaseRequests')}
        selectedPurchaseRequestId={place.selectedPurchaseRequestId}
        onSelectPurchaseRequest={(selectedPurchaseRequestId) => go(w, { selectedPurchaseRequestId })}
        onPurchaseRequestAction={onAction}
        onSavePurchaseRequestAccess={(id, patch) => savePurchaseRequestAccess(w, id, patch)}
      />
    </>
  );
}
