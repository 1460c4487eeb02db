/*
 * Checks the search by keyboard and by the roles that assistive technology reads, on a workspace
 * of sample records.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { sampleWorkspace } from '../../sample-ledger/sample-workspace';
import type { PlatformWork } from '../../state/work';
import { createWorkspace, WorkspaceProvider } from '../workspace';
import { SearchOverlay } from './SearchOverlay';
import { openSearch, watchSearchShortcut } from './shortcut';

const newWorkspace = () =>
  createWorkspace({ user: null, me: null, getToken: null }, new URL(window.location.href), sampleWorkspace());

function openOverlay() {
  const w = newWorkspace();
  openSearch(w);
  render(
    <WorkspaceProvider value={w}>
      <SearchOverlay />
    </WorkspaceProvider>,
  );
  return w;
}

it('opens by Ctrl+K, but not above a dialog: what it finds would open behind it', async () => {
  const w = newWorkspace();
  const stop = watchSearchShortcut(w);
  // The dialog has no connection to `w`; the shortcut has to notice it by itself and leave
  // `searchOpened` null.
  const { unmount } = render(<Dialog title="New invoice" onClose={() => {}} />);
  await userEvent.keyboard('{Control>}k');
  expect(w.getState().searchOpened).toBeNull();
  unmount();
  await userEvent.keyboard('{Control>}k');
  expect(w.getState().searchOpened).not.toBeNull();
  stop();
});

it('opens the marked record, also when others have arrived above it', async () => {
  const w = openOverlay();
  const user = userEvent.setup();
  // The arrow key stores the id of a result. Without it nothing would be marked explicitly, and
  // the mark would move to whatever comes first.
  await user.type(screen.getByRole('combobox'), 'a{ArrowDown}');
  const marked = () => screen.getByRole('option', { selected: true }).textContent;
  const chosen = marked();
  const work = { id: 'live-1', name: 'Awning', companyName: 'Orvik', stage: 'request', nextAction: '' };
  // Projects are listed before the other kinds, so this one lands above the marked result and
  // shifts its index.
  act(() =>
    w.setState(({ lists }) => ({ lists: { ...lists, works: { ...lists.works, value: [work as PlatformWork] } } })),
  );
  expect(screen.getAllByRole('option')[0]?.textContent).toContain('Awning');
  expect(marked()).toBe(chosen);
});

it('says that nothing matches where a screen reader is listening already', async () => {
  openOverlay();
  // Fetched once, before typing: the same element has to stay and change its text, because a live
  // region that is inserted together with its text may go unannounced.
  const hint = screen.getByRole('status');
  await userEvent.type(screen.getByRole('combobox'), 'a');
  expect(hint.textContent).toBe('');
  // This adds to the first text, so the query is now `azzz`.
  await userEvent.type(screen.getByRole('combobox'), 'zzz');
  expect(hint.textContent).toBe('No matches');
});
