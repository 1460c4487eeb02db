/*
 * Drives a sample workspace through `go` and the way-back functions, and checks which
 * `previewBack` each move leaves. `openInvoiceFromRecord` and `openDocumentFromRecord` work it out
 * from the screen they are called on, whereas the plain steps for a bill, a section or a Money tab
 * clear it. `start` builds a new workspace for each test, so no place carries over.
 */
import { expect, it } from 'vitest';
import { openInWorkspace } from '../../lib/address-bar';
import { sampleWorkspace } from '../../sample-ledger/sample-workspace';
import { createWorkspace } from '../workspace';
import { go, watchAddress } from './go';
import { openBill, openCompany, openMoneyDirectory, openSection, openWork } from './steps';
import { goBackFromPreview, openDocumentFromRecord, openInvoiceFromRecord } from './way-back';

const start = () =>
  createWorkspace({ user: null, me: null, getToken: null }, new URL('http://site.test/app'), sampleWorkspace());

it('leads from an invoice back to the tab of the company that it was opened from', () => {
  const w = start();
  const { id = '', name } = w.getState().data.companies[0] ?? {};
  // Later steps win: `openCompany` sets the tab to `overview`, and the last step turns it into
  // `financials`.
  go(w, openCompany(id), { companyTab: 'financials' });
  openInvoiceFromRecord(w, 'live-4');
  expect(w.getState().place).toMatchObject({ nav: 'money', openCompanyId: null, previewBack: { label: name } });
  goBackFromPreview(w);
  expect(w.getState().place).toMatchObject({
    nav: 'companies',
    openCompanyId: id,
    companyTab: 'financials',
    selectedInvoiceId: null,
    previewBack: null,
  });
});

it('leads back to a project that was reached through its company, until another section is chosen', () => {
  const w = start();
  // The company stays selected while `nav` ends as `orders`, so the way back has to follow the
  // screen and not the ids that are set.
  go(w, openCompany('live-1'), openWork('live-2', 'documents'));
  openDocumentFromRecord(w, 7);
  expect(w.getState().place.previewBack).toMatchObject({ nav: 'orders', workId: 'live-2', tab: 'documents' });
  go(w, openSection('money'));
  expect(w.getState().place.previewBack).toBeNull();
});

it('offers no way back to a project that was left before the invoice was written', () => {
  const w = start();
  go(w, openWork('live-2'));
  // This leaves `openWorkId` at `live-2`, but with `nav` at `money` and no directory open there is
  // nothing to return to.
  go(w, openMoneyDirectory('receivables'));
  openInvoiceFromRecord(w, 'live-4');
  expect(w.getState().place).toMatchObject({ selectedInvoiceId: 'live-4', previewBack: null });
});

it('keeps the way back when the open invoice is saved, and drops it when another record is opened', () => {
  const w = start();
  go(w, openWork('live-2'));
  openInvoiceFromRecord(w, 'live-4');
  // Without its check for the open invoice, this second call would compute the way back from the
  // Money screen and overwrite it with null.
  openInvoiceFromRecord(w, 'live-4');
  expect(w.getState().place.previewBack).toMatchObject({ workId: 'live-2' });
  go(w, openBill('live-9'));
  expect(w.getState().place.previewBack).toBeNull();
});

it('forgets the way back when the browser goes to another record', () => {
  const w = start();
  const stop = watchAddress(w);
  go(w, openWork('live-2', 'documents'));
  openDocumentFromRecord(w, 7);
  openInWorkspace('/app/documents?doc=8');
  expect(w.getState().place).toMatchObject({ openDocId: 8, previewBack: null });
  stop();
});
