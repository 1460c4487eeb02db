import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter } from 'react-router';
import { expect, it, vi } from 'vitest';
import { EarlyAccessForm } from './EarlyAccessForm';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

it('sends all that a visitor has typed, also that they do not decide, and their photo', async () => {
  const send = vi.fn(async (_path: string, _ask: RequestInit) => new Response(null, { status: 204 }));
  vi.stubGlobal('fetch', send);
  render(<EarlyAccessForm source="blog" />, { wrapper: MemoryRouter });
  const typed = { Name: 'Kim', Company: 'Oak', 'Work email': 'kim@x.co', 'Additional notes': 'Call me' };
  for (const [label, text] of Object.entries(typed)) await userEvent.type(screen.getByLabelText(label), text);
  for (const name of ['No', 'Contracts', 'Invoices', 'Approvals', 'Invoices'])
    await userEvent.click(screen.getByRole('button', { name }));
  await userEvent.upload(screen.getByLabelText(/^Photo/), new File(['x'], 'card.png', { type: 'image/png' }));
  await userEvent.click(screen.getByRole('button', { name: 'Request early access' }));
  await waitFor(() => expect(send).toHaveBeenCalled());
  expect(Object.fromEntries(send.mock.calls[0]?.[1].body as FormData)).toEqual({
    name: 'Kim',
    company: 'Oak',
    email: 'kim@x.co',
    notes: 'Call me',
    is_decision_maker: 'false',
    interested_features: '["contracts","approvals"]',
    source: 'blog',
    photo: expect.objectContaining({ name: 'card.png' }),
  });
});
