import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { type ComponentProps, useState } from 'react';
import { beforeAll, expect, it, vi } from 'vitest';
import { deferred } from '../../tests/deferred';
import { AuthContext, type AuthContextValue } from '../auth/AuthProvider';
import { toPlatformCompany } from '../companies/company-list';
import type { Audience } from '../companies/company-rules';
import type { CompanyType, PlatformCompany } from '../state/company';
import type { PlatformInvoice } from '../state/invoice';
import { PLATFORM_SEED } from '../state/sample/seed';
import type { PlatformWork } from '../state/work';
import { CompaniesPage, fetchCompanyDetail } from './CompaniesPage';
import type { CompanyActions } from './company-actions';
import { companyCard } from './company-columns';
import { lossWith } from './detail/company-records';

const company = (id: string, name: string, type: CompanyType) => ({
  ...toPlatformCompany({ id: 1, name, type, can_delete: true }),
  id,
});
const companies = [company('a', 'Arvik', 'customer'), company('b', 'Brenn', 'both'), company('c', 'Corv', 'supplier')];
const none = { rows: [], status: 'ready' as const };
const rights = { viewInvoices: true, viewBills: true, manageBills: true, assignRoles: true };
const records = { works: none, invoices: none, bills: none, purchaseOrders: [], rights };

beforeAll(async () => void (await fetchCompanyDetail()));

function Page({
  actions,
  ...more
}: { actions: Partial<CompanyActions> } & Partial<Omit<ComponentProps<typeof CompaniesPage>, 'actions'>>) {
  const [audience, setAudience] = useState<Audience>('all');
  const [openId, setOpenId] = useState<string | null>(null);
  return (
    <AuthContext value={{} as AuthContextValue}>
      <CompaniesPage
        audience={audience}
        onAudienceChange={setAudience}
        companies={companies}
        contacts={[]}
        status="ready"
        vendorFacts={{ checklists: new Map(), isOwedKnown: true }}
        openId={openId}
        comments={[]}
        records={records}
        user={{ firstName: 'Ana', lastName: 'Lee', email: '', role: 'Administrator' }}
        teamMembers={[]}
        canManage
        actions={{ onLiveCompaniesChanged: vi.fn(), onContactSaved: vi.fn(), ...actions, onOpen: setOpenId }}
        {...more}
      />
    </AuthContext>
  );
}

it('shows all companies or one kind, and changes those that no server knows', async () => {
  const user = userEvent.setup();
  const onSaveDetails = vi.fn();
  render(<Page actions={{ onDelete: vi.fn(), onSaveDetails }} />);
  const tabs = () => screen.getAllByRole('tab').map(({ textContent }) => textContent);
  expect(tabs()).toEqual(['All3', 'Clients2', 'Vendors2']);
  expect(within(screen.getByRole('row', { name: /Brenn/ })).getByText('Client and Vendor')).toBeTruthy();
  await user.click(screen.getByRole('tab', { name: /Clients/ }));
  expect(screen.queryByText('Corv')).toBeNull();

  await user.click(screen.getByText('Brenn'));
  expect(screen.queryByRole('button', { name: 'Delete' })).toBeNull();
  await user.click(screen.getByRole('button', { name: 'Edit' }));
  await user.type(screen.getByRole('textbox', { name: 'Industry' }), 'Wood{Enter}');
  expect(onSaveDetails).toHaveBeenCalledExactlyOnceWith('b', expect.objectContaining({ industry: 'Wood' }));
  expect(screen.queryByRole('dialog')).toBeNull();
});

it('tells why a change was refused only where it was asked for', async () => {
  const user = userEvent.setup();
  const onSaveAccess = vi.fn().mockRejectedValue(new Error('Not yours to share'));
  render(<Page actions={{ onSaveAccess }} />);
  await user.click(screen.getByText('Arvik'));
  await user.click(screen.getByRole('button', { name: 'Manage access' }));
  await user.click(screen.getByRole('button', { name: 'Save' }));
  expect((await screen.findByRole('alert')).textContent).toBe('Not yours to share');
  await user.click(screen.getByRole('button', { name: 'Contacts' }));
  await screen.findByRole('table');
  expect(screen.queryByRole('alert')).toBeNull();
});

it.each([
  ['private', true],
  ['public', false],
] as const)('hides the money of a %s vendor from a person who may not see bills: %s', (visibility, isHidden) => {
  render(
    <Page
      actions={{}}
      companies={[{ ...company('c', 'Corv', 'supplier'), visibility }]}
      openId="c"
      section="financials"
      records={{ ...records, rights: { ...rights, viewBills: false } }}
    />,
  );
  expect(screen.getByRole('tabpanel').textContent).toContain(
    isHidden ? 'No access to money' : 'Your role cannot see bills.',
  );
});

it('names all that goes with a deleted company to a person who may not see its bills', () => {
  const hidden = { ...records, rights: { ...rights, viewBills: false } };
  expect([records, hidden].map((all) => lossWith('c', all))).toEqual([
    '',
    'This also deletes its projects, invoices, and bills, paid or not.',
  ]);
});

it('asks to save the documents of a company before it is deleted', async () => {
  const ask = vi.fn();
  vi.stubGlobal('confirm', ask);
  render(<Page actions={{ onDelete: vi.fn() }} companies={[company('live-3', 'Corv', 'supplier')]} openId="live-3" />);
  await userEvent.click(screen.getByRole('button', { name: 'Delete' }));
  expect(ask).toHaveBeenCalledExactlyOnceWith(
    'Delete Corv?\n\nIts documents may go too: first download those that you need. This cannot be undone.',
  );
});

it('lists a project that is linked to a company, without the contracts of its client', () => {
  const [seed] = PLATFORM_SEED.works.filter(({ documents }) => documents.length > 0);
  const work = {
    ...(seed as PlatformWork),
    companyId: 'a',
    companyName: 'Arvik',
    companies: [companies[0], companies[2]] as PlatformCompany[],
  };
  render(<Page actions={{}} openId="c" records={{ ...records, works: { ...none, rows: [work] } }} />);
  expect(screen.getByRole('list', { name: 'projects' }).textContent).toMatch(/ · Arvik/);
  expect(screen.getByRole('tab', { name: /^Documents/ }).textContent).toBe('Documents');
});

it.each([
  ['a', undefined, '€1,200'],
  ['c', undefined, '€1,200'],
  ['a', 'USD', '$1,200'],
])('on the page of company %s, a project that was billed in %s reads %s', (openId, currency, amount) => {
  const client = { ...company('a', 'Arvik', 'customer'), currency: 'EUR' };
  const linked = company('c', 'Corv', 'supplier');
  const work = {
    ...(PLATFORM_SEED.works[0] as PlatformWork),
    companyId: 'a',
    companies: [client, linked],
    value: 1200,
  };
  const invoice = { companyId: 'a', workId: work.id, currency } as PlatformInvoice;
  const invoices = { ...none, rows: currency ? [invoice] : [] };
  render(
    <Page
      actions={{}}
      openId={openId}
      companies={[client, linked]}
      records={{ ...records, invoices, works: { ...none, rows: [work] } }}
    />,
  );
  expect(screen.getByRole('list', { name: 'projects' }).textContent).toContain(amount);
});

it("says nothing on a vendor's card of a 1099 that is not due yet", () => {
  const vendor = { ...company('c', 'Corv', 'supplier'), isContractor: true };
  const checklist = { company_id: 1, checklist_filled: 0, checklist_total: 4, checklist_status: 'Missing 4' };
  const checklists = new Map([['c', { ...checklist, nec_status: null }]]);
  const card = companyCard({ audience: 'vendors', checklists, isOwedKnown: true, onOpenChecklist() {} });
  expect(card(vendor).meta?.filter(Boolean)).toEqual(['Contractor', '—', 'Missing 4']);
});

it('a contractor box waits for its own save', async () => {
  const { promise, resolve } = deferred();
  const onSaveContractor = vi.fn(() => promise);
  render(
    <Page audience="vendors" companies={[company('live-3', 'Corv', 'supplier')]} actions={{ onSaveContractor }} />,
  );
  const box = screen.getByRole<HTMLInputElement>('checkbox', { name: 'Contractor: Corv' });
  for (const _ of [1, 2]) await userEvent.click(box);
  expect(onSaveContractor).toHaveBeenCalledExactlyOnceWith('live-3', true);
  resolve();
  await waitFor(() => expect(box.disabled).toBe(false));
  expect(document.activeElement).toBe(box);
});
