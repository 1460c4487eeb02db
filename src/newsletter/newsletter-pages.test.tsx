import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { ComponentType } from 'react';
import { MemoryRouter } from 'react-router';
import { expect, it, vi } from 'vitest';
import { newsletterOf } from '../../stand-in/data/newsletter.ts';
import { createStandIn } from '../../stand-in/stand-in.ts';
import { TEST_ORIGIN } from '../../tests/session';
import { NewsletterConfirmPage } from './NewsletterConfirmPage';
import { NewsletterSignupPage } from './NewsletterSignupPage';
import { NewsletterUnsubscribePage } from './NewsletterUnsubscribePage';

vi.mock('../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

const standIn = createStandIn();
const newsletter = newsletterOf(standIn.people);
vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
  standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
);

function open(Page: ComponentType, query: string) {
  window.history.replaceState(null, '', query);
  render(<Page />, { wrapper: MemoryRouter });
}
const press = async (name: string, role = 'button') => userEvent.click(await screen.findByRole(role, { name }));

it('subscribes a visitor with all that they have typed, by the invite link that they have used', async () => {
  newsletter.invites.push({ id: 1, code: 'friends', use_count: 0 });
  open(NewsletterSignupPage, '?invite=friends');
  const typed = { name: 'Kim', company: 'Oak', email: 'kim@x.co' };
  await userEvent.type(screen.getByLabelText('Name'), typed.name);
  await userEvent.type(screen.getByLabelText('Company'), typed.company);
  await userEvent.type(screen.getByLabelText('Email'), typed.email);
  await press('Subscribe');
  await screen.findByText('Check your email');
  expect(newsletter.subscribers[0]).toMatchObject({ ...typed, source: 'invite' });
});

it('calls no link invalid whose confirmation the server could not store, and tries again', async () => {
  const reader = newsletter.subscribers.find(({ status }) => status === 'pending');
  standIn.next('/api/newsletter/confirm', { status: 500 });
  open(NewsletterConfirmPage, `?token=${reader?.confirmToken}`);
  await screen.findByText('Could not confirm');
  await press('Try again');
  await screen.findByText('You are subscribed');
});

it('calls nobody unsubscribed whom the server has refused to take off the list', async () => {
  const reader = newsletter.subscribers.find(({ status }) => status === 'subscribed');
  standIn.next('POST /api/newsletter/unsubscribe', { status: 500, detail: 'Out of order.' });
  open(NewsletterUnsubscribePage, `?token=${reader?.leaveToken}`);
  await press('Too many emails', 'radio');
  await press('Unsubscribe');
  expect((await screen.findByRole('alert')).textContent).toBe('Out of order.');
  expect(screen.queryByText('You are unsubscribed')).toBeNull();
  await press('Unsubscribe');
  await screen.findByText('You are unsubscribed');
  expect(reader?.status).toBe('unsubscribed');
});
