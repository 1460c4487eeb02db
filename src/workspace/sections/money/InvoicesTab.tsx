/*
 * Draws one of two screens: the page of the selected invoice, or the invoice totals above the
 * list. InvoicesTab picks between them from the shared workspace state, and the smaller components
 * read their own slices of that state through selectors. User actions go back through callbacks
 * that move the place with go, run a record action or reload the list, and the changed state then
 * decides what is drawn next. NewInvoiceButton stands apart, so that the section can put it beside
 * its heading.
 */
import { Suspense, useEffect } from 'react';
import { InvoiceList } from '../../../invoices/list/InvoiceList';
import { type InvoiceView, useInvoiceView } from '../../../invoices/list/use-invoice-view';
import { PrimaryButton } from '../../../kit/Button';
import { PlusIcon } from '../../../kit/icons';
import { late } from '../../../kit/late';
import { MetricStrip } from '../../../kit/MetricStrip';
import { FailedState } from '../../../kit/states';
import { LoadingRecord } from '../../../records/page/LoadingRecord';
import { useListPlace } from '../../../records/page/use-list-place';
import { mayManageInvoices, openNewInvoice } from '../../actions/invoices';
import { runRecordAction } from '../../actions/record-actions';
import { afterFirstLists } from '../../lists/after-first-lists';
import { FailedLists, failureOf } from '../../lists/FailedLists';
import { reload } from '../../lists/loader';
import { invoiceRows, isArriving, openInvoiceShown, usualCurrency } from '../../lists/shown';
import { invoiceTotals } from '../../lists/summary-cards';
import { showNotice } from '../../notice';
import { go } from '../../place/go';
import { openCompany, openInvoice, openWork } from '../../place/steps';
import { useHandle, useWorkspace } from '../../workspace';

/**
 * The detail page is a dynamic import, so its code stays out of this module until it is rendered
 * or fetched ahead.
 */
const OpenInvoice = late(async () => (await import('./OpenInvoice')).OpenInvoice);

/** The open invoice, or else the totals and the list. */
export function InvoicesTab() {
  const invoice = useWorkspace(openInvoiceShown);
  // An id can be selected before the list that holds its row has arrived. This tells that wait
  // apart from an id that has no row.
  const isAwaited = useWorkspace((state) => state.place.selectedInvoiceId !== null && isArriving(state, 'invoices'));
  // Called here and not in Invoices, which unmounts while an invoice is open: state held inside it
  // would be lost on the way back.
  const view = useInvoiceView();
  const holder = useListPlace(invoice?.id ?? null);
  const w = useHandle();
  // Fetches the detail page's code before anybody opens an invoice. The arrow hands React the
  // result of afterFirstLists as the effect's cleanup, so braces without a return would drop it.
  useEffect(() => afterFirstLists(w, () => void OpenInvoice.fetch()), [w]);
  function screen() {
    if (invoice) {
      return (
        <Suspense fallback={<LoadingRecord title="Invoice" label="Loading…" />}>
          <OpenInvoice id={invoice.id} />
        </Suspense>
      );
    }
    // Reached when no invoice was found. While the list is arriving this is the loading page; once
    // it has arrived, an id without a row falls through to the list.
    return isAwaited ? <LoadingRecord title="Invoice" label="Loading invoices…" /> : <Invoices view={view} />;
  }
  return (
    <div ref={holder} className="flex flex-1 flex-col gap-4">
      {screen()}
    </div>
  );
}

function Invoices({ view }: { view: InvoiceView }) {
  const w = useHandle();
  // A failure takes the whole screen only when there is nothing to show. With 12 rows held and a
  // failed reload, this is undefined, and the rows are still drawn under FailedLists.
  const why = useWorkspace((state) => (invoiceRows(state).length > 0 ? undefined : failureOf(state, ['invoices'])));
  const title = 'The invoices could not be loaded';
  if (why) return <FailedState title={title} why={why} onRetry={() => reload(w, 'invoices')} />;
  return (
    <>
      <FailedLists lists={['invoices']} title={title} />
      <Totals />
      <ConnectedList view={view} />
    </>
  );
}

function Totals() {
  const loading = useWorkspace((state) => isArriving(state, 'invoices'));
  return <MetricStrip label="Invoice totals" {...useWorkspace(invoiceTotals)} loading={loading} />;
}

function ConnectedList({ view }: { view: InvoiceView }) {
  const w = useHandle();
  return (
    <InvoiceList
      view={view}
      invoices={useWorkspace(invoiceRows)}
      usualCurrency={useWorkspace(usualCurrency)}
      loading={useWorkspace((state) => isArriving(state, 'invoices'))}
      filter={useWorkspace(({ place }) => place.invoiceFilter)}
      onFilter={(invoiceFilter) => go(w, { invoiceFilter })}
      canManage={useWorkspace(mayManageInvoices)}
      getToken={useWorkspace(({ server }) => server?.getToken)}
      accessUser={useWorkspace(({ data }) => data.user)}
      teamMembers={useWorkspace(({ data }) => data.teamMembers)}
      onSelect={(id) => go(w, openInvoice(id))}
      onDelete={(id) => runRecordAction(w, { type: 'delete_invoice', id })}
      onOpenCompany={(id) => go(w, openCompany(id))}
      onOpenWork={(id) => go(w, openWork(id))}
      onToast={(message, tone) => showNotice(w, message, tone)}
      onAccessChanged={() => reload(w, 'invoices')}
    />
  );
}

export function NewInvoiceButton() {
  const w = useHandle();
  // Both must hold: the person's right to manage invoices and the workspace's own capability.
  const canCreate = useWorkspace(
    (state) => mayManageInvoices(state) && state.data.workspace.capabilities.customer_invoices,
  );
  return (
    canCreate && (
      <PrimaryButton onClick={() => openNewInvoice(w)}>
        <PlusIcon size={14} />
        New invoice
      </PrimaryButton>
    )
  );
}
