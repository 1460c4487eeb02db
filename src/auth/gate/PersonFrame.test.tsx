/*
 * Feeds hand-made sessions through the auth context and checks what the frame lets through. The
 * cases cover leaving with something unsaved, a change of person while a page is open, and a
 * visitor without a session. Each session holds just the fields that its path through the frame
 * reads.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter, useLocation } from 'react-router';
import { expect, it, vi } from 'vitest';
import { addUnsaved } from '../../lib/leaving';
import { AuthContext, type AuthContextValue, useAuth } from '../AuthProvider';
import { PersonFrame } from './PersonFrame';

const Page = () => <p>The page of {useAuth().user?.email}</p>;
const Query = () => useLocation().search;

it('signs nobody out who stays with what is shown only now, such as recovery codes', async () => {
  const signOut = vi.fn();
  // The error text without a gate or a missing invitation leads to the "failed" view, whose sheet
  // has the sign-out button.
  const session = { configured: true, user: {}, meError: 'Not now.', signOut } as unknown as AuthContextValue;
  render(
    <AuthContext value={session}>
      <PersonFrame>The page</PersonFrame>
    </AuthContext>,
  );
  const mayLeave = vi.fn(async () => false);
  const forget = addUnsaved(mayLeave);
  const leave = screen.getByRole('button', { name: 'Sign out' });
  await userEvent.click(leave);
  expect(mayLeave).toHaveBeenCalledOnce();
  expect(signOut).not.toHaveBeenCalled();
  // With the guard removed, the same button signs out at once, which shows that the guard alone
  // held it back before.
  forget();
  await userEvent.click(leave);
  expect(signOut).toHaveBeenCalledOnce();
});

it('shows the next person nothing of the page that was open before', () => {
  const pageFor = (person: string, meLoading: boolean) => {
    // `meError` must be null rather than left out, because the view counts any other value as a
    // failed load.
    const session = { configured: true, user: { uid: person, email: person }, meError: null, meLoading };
    return (
      <AuthContext value={session as AuthContextValue}>
        <PersonFrame>
          <Page />
        </PersonFrame>
      </AuthContext>
    );
  };
  const { rerender } = render(pageFor('ana@x.co', false));
  screen.getByText('The page of ana@x.co');
  // The frame is keyed by `uid`, so Bo gets fresh state that starts at "waiting". Without the key,
  // the view would still be "open" during this load and Ana's page would stay, with her session.
  rerender(pageFor('bo@x.co', true));
  expect(screen.queryByText(/^The page of/)).toBeNull();
  rerender(pageFor('bo@x.co', false));
  screen.getByText('The page of bo@x.co');
});

it('leads a visitor to the sign-in, with the whole address to come back to', async () => {
  // The path to return to is read from the window, whereas the redirect happens in the memory
  // router, whose query is what `Query` prints.
  window.history.replaceState(null, '', '/app/money?invoice=live-2');
  render(
    <MemoryRouter>
      <AuthContext value={{ configured: true, user: null } as AuthContextValue}>
        <PersonFrame>The page</PersonFrame>
      </AuthContext>
      <Query />
    </MemoryRouter>,
  );
  await screen.findByText(`?next=${encodeURIComponent('/app/money?invoice=live-2')}`);
});
