/*
 * Checks that a server error on the update page reads as a failed load, and that a second try
 * brings the update. The final text belongs to the subscribe card, which the page shows only
 * beside a loaded issue.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter } from 'react-router';
import { it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN } from '../../../tests/session';
import { NewsletterUpdatePage } from './NewsletterUpdatePage';

// Only this one setting is replaced; the others keep their real values.
vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

it('does not call an update missing that the server could not give, and reads it again', async () => {
  const standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  // The error must be set before the render, because the page starts to read as it mounts.
  standIn.next('/api/newsletter/public/issues/1', { status: 500 });
  render(<NewsletterUpdatePage issueId={1} />, { wrapper: MemoryRouter });
  await screen.findByRole('heading', { name: 'The update could not be loaded' });
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }));
  await screen.findByText('Get product updates');
});
