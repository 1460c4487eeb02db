import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { holdAnswer, openWorkspace, refuseOnce, settled } from '../../../tests/open-workspace';
import { go } from '../place/go';
import { openSection } from '../place/steps';
import { WorkspaceProvider } from '../workspace';
import { openRequestBill } from './open-request-bill';
import { RequestBill } from './RequestBill';

it.each([
  ['to the bills, when the person has waited', false],
  ['nowhere, when the dialog was cancelled', true],
])('leads %s', async (_, isCancelled) => {
  const { w } = await openWorkspace('ana@x.co', '/app');
  openRequestBill(w, { openBills: true });
  const { unmount } = render(
    <WorkspaceProvider value={w}>
      <RequestBill />
    </WorkspaceProvider>,
  );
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

it('says that the vendors are missing when they could not be read, and reads them again', async () => {
  refuseOnce('GET /companies');
  const { w } = await openWorkspace('ana@x.co', '/app');
  openRequestBill(w, { own: true });
  render(
    <WorkspaceProvider value={w}>
      <RequestBill />
    </WorkspaceProvider>,
  );
  expect(w.getState().notice?.message).toContain('The clients and vendors could not be loaded');
  await vi.waitFor(() => expect(w.getState().lists.directory.state).toBe('ready'));
});
