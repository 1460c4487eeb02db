import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { sampleWorkspace } from '../../sample-ledger/sample-workspace';
import type { PlatformWork } from '../../state/work';
import { createWorkspace, WorkspaceProvider } from '../workspace';
import { SearchOverlay } from './SearchOverlay';
import { openSearch } from './shortcut';

it('opens the marked record, also when others have arrived above it', async () => {
  const session = { user: null, me: null, getToken: null };
  const w = createWorkspace(session, new URL(window.location.href), sampleWorkspace());
  openSearch(w);
  render(
    <WorkspaceProvider value={w}>
      <SearchOverlay />
    </WorkspaceProvider>,
  );
  const user = userEvent.setup();
  await user.type(screen.getByRole('combobox'), 'a{ArrowDown}');
  const marked = () => screen.getByRole('option', { selected: true }).textContent;
  const chosen = marked();
  const work = { id: 'live-1', name: 'Awning', companyName: 'Orvik', stage: 'request', nextAction: '' };
  act(() =>
    w.setState(({ lists }) => ({ lists: { ...lists, works: { ...lists.works, value: [work as PlatformWork] } } })),
  );
  expect(screen.getAllByRole('option')[0]?.textContent).toContain('Awning');
  expect(marked()).toBe(chosen);
});
