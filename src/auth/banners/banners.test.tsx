/*
 * Drives the banners as a user would: window events raise the reconnect banners, clicks dismiss or
 * follow them, and the address shows where they led. The app invitation is tested with a faked
 * user agent. Address, storage and organization are shared by the whole file, so tests set the
 * ones they depend on before they act.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { openInWorkspace } from '../../lib/address-bar';
import { setCurrentOrganizationId, setShownOrganization } from '../../lib/requests/current-organization';
import { GOOGLE_RECONNECT_EVENT, STRIPE_RECONNECT_EVENT } from '../../lib/requests/reconnect';
import { GetTheApp } from './GetTheApp';
import {
  GoogleReconnectBanner,
  ReconnectGoogleButton,
  ReconnectStripeButton,
  StripeReconnectBanner,
} from './reconnect';

// A "Not now" left over from another test would hide the invitation, and the desktop test would
// then pass for the wrong reason.
beforeEach(() => sessionStorage.clear());
afterEach(() => vi.restoreAllMocks());

/**
 * Imitates a failed request's report: the message travels as `detail`, and `isColleagues` is set
 * on the event itself. `act` lets React finish rendering before the next check.
 */
const raise = (event: string, message: string, isColleagues?: boolean) =>
  act(() => void window.dispatchEvent(Object.assign(new CustomEvent(event, { detail: message }), { isColleagues })));

it.each([
  {
    Banner: GoogleReconnectBanner,
    event: GOOGLE_RECONNECT_EVENT,
    fallback: 'Reconnect Google to continue.',
    action: 'Reconnect Google',
    place: '/app/integrations',
  },
  {
    Banner: StripeReconnectBanner,
    event: STRIPE_RECONNECT_EVENT,
    fallback: 'Connect Stripe under Settings → Payments to continue.',
    action: 'Open Payments',
    place: '/app/settings/payments',
  },
])('$action: shows on its event and leads to $place', async ({ Banner, event, fallback, action, place }) => {
  const user = userEvent.setup();
  window.history.pushState(null, '', '/app');
  render(<Banner mayManageSettings={false} />);
  expect(screen.queryByRole('alert')).toBeNull();
  raise(event, '');
  expect(screen.getByRole('alert').textContent).toContain(fallback);
  // A second event replaces the text of the standing banner. `getByRole` would throw if there were
  // two alerts.
  raise(event, 'The invoice was not sent.');
  expect(screen.getByRole('alert').textContent).toContain('The invoice was not sent.');

  await user.click(screen.getByRole('button', { name: 'Dismiss' }));
  expect(screen.queryByRole('alert')).toBeNull();
  // Dismissing must not navigate; the action button further down does.
  expect(window.location.pathname).toBe('/app');

  // A dismissal covers only the failure already shown: the next event brings the banner back.
  raise(event, '');
  await user.click(screen.getByRole('button', { name: action }));
  expect(screen.queryByRole('alert')).toBeNull();
  expect(window.location.pathname).toBe(place);
});

it("leads from a colleague's Gmail to the choice of another mailbox, or names who may choose it", async () => {
  const { rerender } = render(<GoogleReconnectBanner mayManageSettings={false} />);
  raise(GOOGLE_RECONNECT_EVENT, "Bea's Gmail can't send.", true);
  // `getByText` throws when the text is absent, so this line is a check even without `expect`.
  screen.getByText("Bea's Gmail can't send. An administrator can choose another mailbox.");
  // Comparing the whole list proves that no action is offered to someone who may not manage
  // settings.
  expect(screen.getAllByRole('button')).toEqual([screen.getByRole('button', { name: 'Dismiss' })]);

  // A rerender keeps the component's state, so the message raised above is still there and only
  // the permission changes.
  rerender(<GoogleReconnectBanner mayManageSettings />);
  await userEvent.click(screen.getByRole('button', { name: 'Choose another mailbox' }));
  expect(window.location.pathname).toBe('/app/templates');
});

it.each([
  [ReconnectGoogleButton, 'Reconnect Google', '/app/integrations'],
  [ReconnectStripeButton, 'Connect Stripe', '/app/settings/payments'],
])('%o leads from an error text to %s, and from one in a dialog to a new tab', async (Button, name, place) => {
  // This tab shows organization 7 while 12 is the stored choice. A new tab goes by the stored one,
  // so the button has to put 7 back before it opens the tab.
  setShownOrganization({ id: 7 });
  setCurrentOrganizationId(12); // Another tab has chosen it meanwhile.
  // Null is also what a browser returns from `window.open` with `noopener`, so the button cannot
  // count on getting a window.
  const openTab = vi.spyOn(window, 'open').mockReturnValue(null);
  const { rerender } = render(<Button mayManageSettings={false} />);
  await userEvent.click(screen.getByRole('button', { name }));
  expect(window.location.pathname).toBe(place);
  expect(openTab).not.toHaveBeenCalled();

  // The first click has already led to `place`. Moving away lets the last check tell whether the
  // dialog's page was left.
  openInWorkspace('/app/money');
  rerender(
    <Dialog title="Send invoice" onClose={() => {}}>
      <Button mayManageSettings={false} />
    </Dialog>,
  );
  await userEvent.click(screen.getByRole('button', { name }));
  expect(openTab).toHaveBeenCalledExactlyOnceWith(place, '_blank', 'noopener');
  // A new tab opens this one.
  expect(localStorage.getItem('plovrin.organizationId')).toBe('7');
  expect(window.location.pathname).toBe('/app/money');
});

it('invites a phone into the app, once a browser session', async () => {
  const user = userEvent.setup();
  // The start page lies outside the workspace, so only the store is offered at first.
  window.history.pushState(null, '', '/');
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 (iPhone)');
  const { unmount } = render(<GetTheApp />);
  screen.getByRole('status', { name: 'Get the Plovrin app' });
  screen.getByText('Get it from the App Store.');
  expect(screen.queryByRole('link', { name: 'Open in app' })).toBeNull();

  // The bar stays mounted while the address changes, which shows that it follows navigation by
  // itself.
  act(() => openInWorkspace('/app/work?work=7'));
  screen.getByText('Open this page in it, or get it from the App Store.');
  // Only the end is compared, because the host in the link depends on the build settings.
  expect(screen.getByRole('link', { name: 'Open in app' }).getAttribute('href')).toMatch(/\/app\/work\?work=7$/);

  await user.click(screen.getByRole('button', { name: 'Not now' }));
  expect(screen.queryByRole('status')).toBeNull();
  // Unmounting throws the component's state away, so the new one can know of the dismissal only
  // from session storage.
  unmount();
  render(<GetTheApp />);
  expect(screen.queryByRole('status')).toBeNull();
});

it('leaves a desktop alone', () => {
  // Android user agents name Linux too, so this one checks that "Linux" alone does not count as a
  // phone.
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 (X11; Linux x86_64)');
  render(<GetTheApp />);
  expect(screen.queryByRole('status')).toBeNull();
});
