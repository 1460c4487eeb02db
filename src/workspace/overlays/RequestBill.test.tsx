import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { holdAnswer, openWorkspace, settled } from '../../../tests/open-workspace';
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
