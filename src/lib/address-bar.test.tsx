import { act, render, screen } from '@testing-library/react';
import { renderToString } from 'react-dom/server';
import { createBrowserRouter, createRoutesStub, Link, RouterProvider, ScrollRestoration } from 'react-router';
import { expect, test } from 'vitest';
import { openInWorkspace, placeInHistory, useAddress, writeAddress } from './address-bar';
import { dropFromQuery } from './drop-from-query';

const Query = () => <p>{useAddress()?.search}</p>;
// The element is reused, as the React compiler would do, so only the hook can trigger a re-render.
const page = (
  <>
    <Link to="/app?step=2">On</Link>
    <Query />
  </>
);

test('a reader of the address follows links, written addresses and the history', async () => {
  window.history.replaceState(null, '', '/app?step=1');
  render(<RouterProvider router={createBrowserRouter([{ path: '*', element: page }])} />);
  expect(screen.getByText('?step=1')).toBeTruthy();

  act(() => screen.getByText('On').click());
  expect(await screen.findByText('?step=2')).toBeTruthy();

  act(() => writeAddress('/app?step=3', 'replace'));
  expect(screen.getByText('?step=3')).toBeTruthy();

  await act(async () => openInWorkspace('/app?step=4'));
  expect(screen.getByText('?step=4')).toBeTruthy();
});

const LoadedPage = createRoutesStub([{ path: '*', Component: () => <ScrollRestoration /> }]);

test('a written address keeps its place in the history when the page is loaded anew', () => {
  writeAddress('/app?step=5', 'push');
  const place = placeInHistory();
  // The browser runs the router's script at each page load.
  const [, script = ''] = /<script>(.*)<\/script>/s.exec(renderToString(<LoadedPage />)) ?? [];
  expect(script).toContain('history');
  new Function(script)();
  expect(placeInHistory()).toBe(place);
});

test('what a page has acted on is gone from the address, so that a reload does not repeat it', () => {
  writeAddress('/app/settings/payment-methods?state=a&session_id=b&tab=c', 'replace');
  dropFromQuery('state', 'session_id');
  expect(window.location.search).toBe('?tab=c');
});
