import { act, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import type { ArPanelRequest } from '../../invoices/ar-panel-request';
import { invoiceArSummary } from '../../sample-ledger/checks';
import { sampleWorkspace } from '../../sample-ledger/sample-workspace';
import { createWorkspace, WorkspaceProvider } from '../workspace';
import { InvoicePanel } from './InvoicePanel';

const button = (name: string) => screen.getByRole('button', { name });
const closed = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());

function setUp(request: ArPanelRequest) {
  const w = createWorkspace({ user: null, me: null, getToken: null }, new URL(window.location.href), sampleWorkspace());
  const open = (invoicePanel: ArPanelRequest) => act(() => w.setState({ invoicePanel }));
  render(
    <WorkspaceProvider value={w}>
      <InvoicePanel />
    </WorkspaceProvider>,
  );
  open(request);
  return { w, open, user: userEvent.setup(), summary: (id = 'inv-293') => invoiceArSummary(w.getState().data, id) };
}

it('keeps the drawer and what was typed after a refusal', async () => {
  const { user, summary } = setUp({ mode: 'send', invoiceId: 'inv-293' });
  await user.type(screen.getByLabelText('Recipients'), ', b@x.co');
  await user.click(button('Send now'));
  expect((await screen.findByRole('alert')).textContent).toMatch(/already accepted/);
  await user.click(button('Resend'));
  await closed();
  expect(summary()?.doc.sends[0]).toMatchObject({
    subject: 'Resend INV-293',
    recipients: ['ines.calloway@orvik.example, b@x.co'],
  });
});

it('records a receipt and then allocates it, to the invoice of the drawer first', async () => {
  const { w, open, user, summary } = setUp({ mode: 'pay', invoiceId: 'inv-297' });
  await user.click(button('Save receipt'));
  await closed();
  expect(w.getState().notice?.message).toBe('Confirmed funds recorded. Not allocated yet.');
  open({ mode: 'pay', invoiceId: 'inv-297' });
  const second = screen.getByLabelText('Second allocation');
  await user.type(second, ',00.');
  await user.click(button('Allocate'));
  expect((await screen.findByRole('alert')).textContent).toMatch(/^Second allocation can't be read\./);
  await user.clear(second);
  await user.type(second, '2,000');
  await user.click(button('Allocate'));
  await closed();
  expect([summary('inv-297')?.balance, summary()?.balance]).toEqual([20_000, 7200]);
});

it('ignores a second action while one is pending', async () => {
  const { w, summary } = setUp({ mode: 'exception', invoiceId: 'inv-293' });
  act(() => {
    button('Dispute').click();
    button('Promise').click();
  });
  await closed();
  expect(summary()?.disputed).toBe(200);
  expect(w.getState().notice?.id).toBe(1);
});

it('completes an action whose drawer was closed, and leaves the next drawer open', async () => {
  const { open, summary } = setUp({ mode: 'remind', invoiceId: 'inv-293' });
  act(() => button('Pause').click());
  act(() => button('Close').click());
  open({ mode: 'send', invoiceId: 'inv-297' });
  await waitFor(() => expect(summary()?.doc.collection).toBe('paused'));
  screen.getByRole('dialog', { name: 'Send invoice' });
});
