/*
 * Shows the open bill or request, a loading record while it is awaited, or the totals with the
 * list of bills. The place in the workspace state holds the selected id, so opening and closing a
 * bill are changes of place. The list and the open bill share one set of props, built from the
 * signed-in server and the workspace, in which a missing callback stands for something the person
 * is not offered. The code of the two detail screens loads on demand.
 */
import { Suspense, useEffect } from 'react';
import type { BillScreenProps } from '../../../bills/bill-screen';
import { BillList } from '../../../bills/list/BillList';
import { type BillView, useBillView } from '../../../bills/list/use-bill-view';
import { late } from '../../../kit/late';
import { MetricStrip } from '../../../kit/MetricStrip';
import { FailedState, LoadingState } from '../../../kit/states';
import { LoadingRecord } from '../../../records/page/LoadingRecord';
import { useListPlace } from '../../../records/page/use-list-place';
import type { PlatformBill } from '../../../state/bill';
import { onlyOwnBills } from '../../../state/roles';
import { billComments, billOperations, saveBillAccess } from '../../actions/bills';
import { runRecordAction } from '../../actions/record-actions';
import { derived } from '../../derived';
import { FailedLists, failureOf } from '../../lists/FailedLists';
import { reload } from '../../lists/loader';
import { isArriving, openBillShown } from '../../lists/shown';
import { billSummaryCards } from '../../lists/summary-cards';
import { showNotice } from '../../notice';
import { isMember, navigationShell, personMay } from '../../person';
import { correct, go } from '../../place/go';
import { openBill, openCompany, openWork } from '../../place/steps';
import { goBackFromPreview } from '../../place/way-back';
import type { Server } from '../../state';
import { useHandle, useWorkspace } from '../../workspace';
import { NoBillsYet } from './BillButtons';

const BillDetail = late(async () => (await import('../../../bills/detail/BillDetail')).BillDetail);
const PendingBillRequestView = late(
  async () => (await import('../../../bills/request/PendingBillRequestView')).PendingBillRequestView,
);

/** The bills with their purchase orders named by number, which is what people search for. */
const billRows = derived(
  [({ lists }) => lists.bills.value, ({ lists }) => lists.purchaseOrders.value],
  (bills, orders) => {
    // Looks up order numbers by id. With an order of id 'a1' and number 'PO-7', a bill whose
    // relatedPo is 'a1' gets 'PO-7'; an id that no order has stays as it is. The rows are copies,
    // so in them relatedPo can no longer be relied on as an id.
    const numbers = new Map(orders.map(({ id, number }) => [id, number]));
    return bills.map((bill) => ({ ...bill, relatedPo: numbers.get(bill.relatedPo ?? '') ?? bill.relatedPo }));
  },
);

/** The open bill or request, or else the totals and the list. */
export function BillsTab() {
  const server = useWorkspace((state) => state.server);
  const bill = useWorkspace(openBillShown);
  // True while the place names a bill and the bills are still arriving, which keeps the list from
  // flashing up before the bill.
  const isAwaited = useWorkspace((state) => state.place.selectedBillId !== null && isArriving(state, 'bills'));
  const holder = useListPlace(bill?.id ?? null);
  // After a link to a bill, the page's code loads beside the bills instead of after them.
  useEffect(() => {
    if (isAwaited) void BillDetail.fetch();
  }, [isAwaited]);
  // Kept here because Bills unmounts while a bill is open; the search and filters are still set on
  // the way back.
  const view = useBillView();
  const loading = <LoadingRecord title="Bill" label="Loading bill…" />;
  function screen() {
    // An open bill needs the server for its token and user. The key makes React build the page
    // anew for another bill, so nothing typed or opened in one carries over to the next.
    if (bill && server) {
      return (
        <Suspense fallback={loading}>
          <OpenBill key={bill.id} bill={bill} server={server} />
        </Suspense>
      );
    }
    return isAwaited ? loading : <Bills server={server} view={view} />;
  }
  // The code of the detail page is fetched as soon as the pointer enters the tab, ahead of a press
  // on a row.
  return (
    <div ref={holder} className="flex flex-1 flex-col gap-4" onPointerEnter={BillDetail.fetch}>
      {screen()}
    </div>
  );
}

function Bills({ server, view }: { server: Server | null; view: BillView }) {
  const w = useHandle();
  const hasBills = useWorkspace(({ lists }) => lists.bills.value.length > 0);
  const isLoading = useWorkspace((state) => isArriving(state, 'bills'));
  const why = useWorkspace((state) => failureOf(state, ['bills']));
  const metrics = useWorkspace(billSummaryCards);
  const title = 'The bills could not be loaded';
  // A failure takes over the whole screen only when there are no bills to show. With bills from an
  // earlier load, the list stays and FailedLists tells of the failure above it.
  if (why && !hasBills) return <FailedState title={title} why={why} onRetry={() => reload(w, 'bills')} />;
  // Loading shows only while there is nothing to display, so a reload leaves the present list and
  // totals in place.
  const isAwaited = isLoading && !hasBills;
  function list() {
    if (isAwaited) return <LoadingState label="Loading bills…" />;
    return server && hasBills ? <ConnectedList server={server} view={view} /> : <NoBillsYet />;
  }
  return (
    <>
      <FailedLists lists={['bills']} title={title} />
      <MetricStrip label="Bill totals" metrics={metrics} loading={isAwaited} />
      {list()}
    </>
  );
}

/** What every bill screen gets from the workspace. */
function useBillScreen({ me, getToken }: Server) {
  // Gathers the props common to the list and the open bill. Actions are bound to the workspace
  // here, so the bill components can call them without knowing of it. Saving access, like opening
  // companies and projects, is left undefined for anyone who is not a member.
  const w = useHandle();
  const isColleague = useWorkspace(isMember);
  const screen: BillScreenProps = {
    getToken,
    asVendor: onlyOwnBills(me.user),
    onToast: (message, tone) => showNotice(w, message, tone),
    // The vendor navigation has no pages of companies and projects.
    onOpenCompany: isColleague ? (id) => go(w, openCompany(id), { selectedBillId: null }) : undefined,
    onOpenWork: isColleague ? (id) => go(w, openWork(id), { selectedBillId: null }) : undefined,
  };
  return {
    ...screen,
    onAction: runRecordAction.bind(null, w),
    accessUser: useWorkspace(({ data }) => data.user),
    teamMembers: useWorkspace(({ data }) => data.teamMembers),
    onSaveAccess: isColleague ? saveBillAccess.bind(null, w) : undefined,
  };
}

/**
 * Draws the list with the rows that name orders by number. Without the right to manage bills,
 * onRequestCancelled is undefined and the list does not offer to cancel a request.
 */
function ConnectedList({ server, view }: { server: Server; view: BillView }) {
  const w = useHandle();
  return (
    <BillList
      {...useBillScreen(server)}
      view={view}
      bills={useWorkspace(billRows)}
      onSelect={(id) => go(w, openBill(id))}
      onRequestCancelled={personMay({ server }, 'manage_bills') ? () => reload(w, 'bills') : undefined}
    />
  );
}

/**
 * Chooses between the page of a sent bill and that of a pending request. The hooks all run before
 * the first return, so the order of hooks stays the same when a bill's status changes.
 */
function OpenBill({ bill, server }: { bill: PlatformBill; server: Server }) {
  const w = useHandle();
  const previewBack = useWorkspace(({ place }) => place.previewBack);
  const person = { server, navigationPreview: useWorkspace((state) => state.navigationPreview) };
  const page = {
    ...useBillScreen(server),
    bill,
    backLabel: previewBack?.label,
    // Coming from a preview, back returns to where the preview was opened; otherwise dropping the
    // selected id brings the list back.
    onBack: () => (previewBack ? goBackFromPreview(w) : go(w, { selectedBillId: null })),
  };
  if (bill.status !== 'Pending') {
    // Outside the workspace navigation this is false, and spreading false adds no props, so the
    // page gets nothing for comments.
    const comments = navigationShell(person) === 'workspace' && billComments(w, bill.id, server.getToken);
    return <BillDetail {...page} {...billOperations(w, person, server.getToken)} {...comments} />;
  }
  // Runs after a request is cancelled. The selection is dropped before the reload, so the place
  // does not go on naming a request that the new list may lack. Resending only reloads, and the
  // request stays open.
  const leave = () => {
    correct(w, { selectedBillId: null });
    reload(w, 'bills');
  };
  return (
    <PendingBillRequestView
      {...page}
      onResent={() => reload(w, 'bills')}
      onCancelled={personMay(person, 'manage_bills') ? leave : undefined}
    />
  );
}
