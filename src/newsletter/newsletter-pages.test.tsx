import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter } from 'react-router';
import { expect, it, vi } from 'vitest';
import { newsletterOf } from '../../stand-in/data/newsletter.ts';
import { createStandIn } from '../../stand-in/stand-in.ts';
import { TEST_ORIGIN } from '../../tests/session';
import { NewsletterUnsubscribePage } from './NewsletterUnsubscribePage';

vi.mock('../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

it('calls nobody unsubscribed whom the server has refused to take off the list', async () => {
  const standIn = createStandIn();
  const [reader] = newsletterOf(standIn.people).subscribers;
  let isDown = true;
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    isDown && ask?.method === 'POST'
      ? Response.json({ detail: 'Out of order.' }, { status: 503 })
      : standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  window.history.replaceState(null, '', `?token=${reader?.leaveToken}`);
  render(<NewsletterUnsubscribePage />, { wrapper: MemoryRouter });
  await userEvent.click(await screen.findByRole('radio', { name: 'Too many emails' }));
  await userEvent.click(screen.getByRole('button', { name: 'Unsubscribe' }));
  expect((await screen.findByRole('alert')).textContent).toBe('Out of order.');
  expect(screen.queryByText('You are unsubscribed')).toBeNull();

  isDown = false;
  await userEvent.click(screen.getByRole('button', { name: 'Unsubscribe' }));
  await screen.findByText('You are unsubscribed');
  expect(reader?.status).toBe('unsubscribed');
});
