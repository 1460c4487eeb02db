/*
 * Closes settled invoices and simulates passing them on to accounting. Closure and sync are
 * separate states of the document: closeAndSyncInvoice sets both, and a failed sync leaves the
 * closure standing. retryInvoiceSync then repairs the sync alone. Both check the permission first,
 * then the document, and save only when every check has passed.
 */
import type { PlatformData } from '../state/data';
import type { ArDoc } from '../state/ledger';
import { type ActionResult, updateWork } from '../state/updates';
import { heldCase, openBalance } from './ledger';
import { canManageInvoices, failResult, notPermitted, okResult, onArDoc, saveArDoc } from './operation';

/**
 * The outcome of a successful sync, for closing and retrying alike. An external id that exists is
 * kept; otherwise it is built from the invoice id, so inv-1 gets QB-inv-1 however often this runs.
 */
const synced = (doc: ArDoc): ArDoc => ({
  ...doc,
  collection: 'stopped',
  sync: 'synced',
  syncAttempts: doc.syncAttempts + 1,
  syncError: undefined,
  syncExternalId: doc.syncExternalId ?? `QB-${doc.invoiceId}`,
});

/** Closes a settled invoice. The first sync of every document fails on purpose, to show that the invoice stays closed. */
export function closeAndSyncInvoice(given: PlatformData, invoiceId: string): ActionResult {
  if (!canManageInvoices(given)) return notPermitted(given, 'close invoices');
  return onArDoc(given, invoiceId, (data, doc) => {
    if (openBalance(data.ar, doc) > 0) return failResult(data, 'Balance is not zero.');
    if (heldCase(data.ar, invoiceId)) return failResult(data, 'Resolve open holds before closing.');
    // Read from the document as it was, because synced() already counts this attempt. The first
    // try is saved with a count of 1.
    const fails = doc.syncAttempts === 0;
    const closed: ArDoc = {
      ...synced(doc),
      closure: 'closed',
      closureReason: 'Settled by confirmed allocations and approved credits',
    };
    // Only the sync fields are turned back. The closure, the stopped collections and the counted
    // attempt remain.
    if (fails) {
      closed.sync = 'failed';
      closed.syncError = 'Simulated connector timeout';
      closed.syncExternalId = undefined;
    }
    const saved = saveArDoc(data, closed, {
      label: fails ? 'Closed · sync failed (simulated)' : 'Closed and synced (simulated)',
      detail: 'Reminders stopped. Financial closure is separate from accounting sync.',
      simulated: true,
    });
    const nextAction = fails ? 'Retry invoice sync' : 'AR closed';
    // The work is updated on top of the saved ledger, so one result carries both changes. Its
    // stage becomes completed even if the sync failed; only the next action differs.
    return okResult(
      updateWork(saved, doc.workId, (work) => ({ ...work, nextAction, stage: 'completed' })),
      fails ? 'Closed and out of collections. Simulated sync failed — retry will not reopen AR.' : 'Closed and synced.',
    );
  });
}

/**
 * Leaves the closure alone and always succeeds once the checks pass, since the simulated failure
 * belongs to closing.
 */
export function retryInvoiceSync(given: PlatformData, invoiceId: string): ActionResult {
  if (!canManageInvoices(given)) return notPermitted(given, 'retry sync');
  return onArDoc(given, invoiceId, (data, doc) => {
    if (doc.closure !== 'closed') return failResult(data, 'Only financially closed invoices can retry sync.');
    if (doc.sync === 'synced' && doc.syncExternalId)
      return failResult(data, 'Already synced. Retry will not post a duplicate.');
    // Only a failed or conflicting sync gets past here. One that never ran is refused too.
    if (doc.sync !== 'failed' && doc.sync !== 'conflict') return failResult(data, 'Nothing failed to retry.');
    return okResult(
      saveArDoc(data, synced(doc), {
        label: 'Sync retry succeeded (simulated)',
        detail: 'Collections stayed stopped.',
        simulated: true,
      }),
      'Sync succeeded. No second accounting document was created, and the invoice stayed closed.',
    );
  });
}
