import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { holdAnswer, openWorkspace, refuseOnce, settled } from '../../../tests/open-workspace';
import { createContact } from '../../companies/company-api';
import { listCompanies } from '../../companies/company-list';
import type { TokenGetter } from '../../lib/requests/api';
import { reload } from '../lists/loader';
import { go } from '../place/go';
import { openSection } from '../place/steps';
import type { Workspace } from '../state';
import { WorkspaceProvider } from '../workspace';
import { openRequestBill } from './open-request-bill';
import { RequestBill } from './RequestBill';

const show = (w: Workspace) =>
  render(
    <WorkspaceProvider value={w}>
      <RequestBill />
    </WorkspaceProvider>,
  );

it.each([
  ['to the bills, when the person has waited', false],
  ['nowhere, when the dialog was cancelled', true],
])('leads %s', async (_, isCancelled) => {
  const { w } = await openWorkspace('ana@x.co', '/app');
  openRequestBill(w, { openBills: true });
  const { unmount } = show(w);
  fireEvent.change(await screen.findByLabelText(/email/i), { target: { value: 'vic@x.co' } });
  const answer = holdAnswer('/bills/requests');
  fireEvent.click(await screen.findByRole('button', { name: 'Send link' }));
  if (isCancelled) {
    unmount();
    go(w, openSection('orders'));
  }
  answer();
  await settled();
  expect(w.getState().place.nav).toBe(isCancelled ? 'orders' : 'money');
});

it('knows a vendor by the address of any of its contacts', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app');
  const getToken = w.getState().server?.getToken as TokenGetter;
  const [vendor] = await listCompanies(getToken, 'supplier');
  await createContact(vendor?.id ?? 0, { name: 'Vic', email: 'Vic@x.co' }, getToken);
  reload(w, 'directory');
  openRequestBill(w, {});
  show(w);
  fireEvent.change(await screen.findByLabelText('Vendor email'), { target: { value: 'vic@x.co' } });
  await vi.waitFor(() => expect(screen.getByLabelText('Vendor').textContent).toBe(vendor?.name));
});

it('says that the vendors are missing when they could not be read, and reads them again', async () => {
  refuseOnce('GET /companies');
  const { w } = await openWorkspace('ana@x.co', '/app');
  openRequestBill(w, { own: true });
  show(w);
  expect(w.getState().notice?.message).toContain('The clients and vendors could not be loaded');
  await vi.waitFor(() => expect(w.getState().lists.directory.state).toBe('ready'));
});
