/*
 * Checks on sample data that the main action of a supplier bill closes the inbox drawer, goes to
 * the money section and tells the person with a notice.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { sampleWorkspace } from '../../sample-ledger/sample-workspace';
import { createWorkspace, WorkspaceProvider } from '../workspace';
import { Overlays } from './Overlays';

it('processes a supplier bill from the inbox drawer', async () => {
  const data = sampleWorkspace();
  const bill = data.inbox.find(({ detectedType }) => detectedType === 'supplier_bill');
  const w = createWorkspace({ user: null, me: null, getToken: null }, new URL(window.location.href), data);
  render(
    <WorkspaceProvider value={w}>
      <Overlays />
    </WorkspaceProvider>,
  );
  act(() => w.setState({ inboxOpen: true }));
  fireEvent.click(await screen.findByRole('button', { name: bill?.primaryAction }));
  expect(w.getState()).toMatchObject({
    inboxOpen: null,
    place: { nav: 'money' },
    notice: { message: 'Expense ready for review in Expenses' },
  });
  // The action has closed the drawer, so it is opened again to see that one document is left to
  // process.
  act(() => w.setState({ inboxOpen: true }));
  await screen.findByText('1 document to process');
});
