import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { findBrokenFields } from '../../../tests/broken-fields';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import type { PlatformInvoice } from '../../state/invoice';
import { PLATFORM_SEED } from '../../state/sample/seed';
import type { PlatformWork } from '../../state/work';
import { WorkDetailPage } from './WorkDetailPage';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

const work = PLATFORM_SEED.works.find(({ documents }) => documents.length > 0) as PlatformWork;

it('stands on a page without a session or a workspace', async () => {
  Element.prototype.scrollIntoView = vi.fn();
  const onToast = vi.fn();
  const page = (tab: string) => (
    <WorkDetailPage hideBack hideCosts work={work} detailTab={tab} onDetailTab={() => {}} onToast={onToast} />
  );
  const { rerender } = render(page('financials'));
  expect(screen.getByText('No invoices yet.')).toBeDefined();
  expect(screen.queryByText(/^(Projects|Edit|Manage access|Delete|Bills|Payment schedule)$/)).toBeNull();
  expect(document.activeElement).toBe(document.body);

  rerender(page('documents'));
  expect(screen.getByRole('button', { name: 'Send for e-signature' })).toHaveProperty('disabled', true);
  expect(screen.queryByRole('checkbox')).toBeNull();
  expect(screen.queryByLabelText('Upload documents')).toBeNull();
});

it('names the first and the last day of a project', () => {
  const dated = { ...work, startDate: '2027-01-04', dueDate: '2027-03-12' };
  render(<WorkDetailPage work={dated} detailTab="financials" onDetailTab={() => {}} onToast={() => {}} />);
  expect(['Start', 'End'].map((name) => screen.getByText(name).nextSibling?.textContent)).toEqual([
    'Jan 4, 2027',
    'Mar 12, 2027',
  ]);
});

it("shows and takes a project's amounts in the currency of its client", async () => {
  const items = [{ label: 'Care', amount: 90, additional: 'retainer' }] as const;
  render(
    <WorkDetailPage
      work={{ ...work, companyId: '7', value: 1200, payment: { kind: 'items', pricing: 'fee', items: [...items] } }}
      companies={[{ id: '7', name: 'Orvik', currency: 'EUR' }]}
      saving={{ read: vi.fn(), send: vi.fn() }}
      detailTab="financials"
      onDetailTab={() => {}}
      onToast={() => {}}
    />,
  );
  expect(screen.getByText('€1,200')).toBeDefined();
  await userEvent.click(screen.getByRole('button', { name: 'Edit' }));
  expect(screen.getAllByText('€')).toHaveLength(2);
  for (const label of ['Amount (optional)', 'Payment 1 amount']) {
    const field = screen.getByLabelText(label);
    await userEvent.clear(field);
    // The point may be meant to separate thousands.
    await userEvent.type(field, '1.200{Tab}');
    expect(field.getAttribute('aria-invalid')).toBe('true');
  }
  expect(await findBrokenFields()).toEqual([]);
});

it('shows the amount of a billed project in the currency of its invoice, even if its client has another one now', () => {
  const invoice = { id: 'live-1', number: '7', amount: 1200, currency: 'USD', dueDate: '2027-01-04', status: 'Sent' };
  render(
    <WorkDetailPage
      work={{ ...work, companyId: '7', value: 1200 }}
      companies={[{ id: '7', name: 'Orvik', currency: 'EUR' }]}
      invoices={[invoice as PlatformInvoice]}
      detailTab="financials"
      onDetailTab={() => {}}
      onToast={() => {}}
    />,
  );
  expect(screen.getByText('Amount').nextSibling?.textContent).toBe('$1,200');
});

it.each([
  ['Business', 1],
  ['Finance', 0],
])('%s confirms a billing plan, or reads it and who can confirm it', async (role, buttons) => {
  vi.stubGlobal('fetch', async () => Response.json(null));
  const me = { user: { id: 1, role } };
  const milestones = [{ label: 'Sign', percent: 100 }];
  render(
    <AuthContext value={{ getToken: async () => 'token', me } as unknown as AuthContextValue}>
      <WorkDetailPage
        work={{ ...work, id: 'live-7', payment: { kind: 'milestone', milestones } }}
        detailTab="financials"
        onDetailTab={() => {}}
        onToast={() => {}}
      />
    </AuthContext>,
  );
  const day = await screen.findByLabelText('Estimated date for Sign');
  expect(day.closest(':disabled') !== null).toBe(buttons === 0);
  expect(screen.queryAllByRole('button', { name: 'Confirm billing plan' })).toHaveLength(buttons);
  expect(screen.queryAllByText(/^An administrator, or .* can confirm this plan/)).toHaveLength(1 - buttons);
});
