/*
 * Renders the Stripe reconnect button inside an open dialog as the phone build would, and follows
 * one refusal and one consent. Both rows expect the same sequence, although the question comes
 * from a different place in each: a dialog that knows of unsaved work asks by itself, otherwise
 * the button's handler asks.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { ConfirmHost } from '../../kit/pop-ups/ConfirmHost';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { openInWorkspace } from '../../lib/address-bar';
import { ReconnectStripeButton } from './reconnect';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isMobileBuild: true }));

it.each([
  [false, 'no unsaved work that it knows of'],
  [true, 'unsaved work'],
])('the phone app asks once before it leaves a dialog: firm %j, with %s', async (isFirm) => {
  openInWorkspace('/app/money');
  render(
    <>
      <Dialog title="Send invoice" onClose={() => {}} isFirm={isFirm}>
        <ReconnectStripeButton />
      </Dialog>
      <ConfirmHost />
    </>,
  );
  // Waits for the button, because the question appears only some time after the press. If both
  // places asked, one "Leave" wouldn't be enough and the last check would still find the old
  // address.
  const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));
  await press('Connect Stripe');
  await press('Cancel');
  expect(window.location.pathname).toBe('/app/money');
  await press('Connect Stripe');
  await press('Leave');
  expect(window.location.pathname).toBe('/app/settings/payments');
});
