import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import type { AuthContextValue } from '../../auth/AuthProvider';
import { getCompany, listContacts } from '../../companies/company-api';
import { listCompanies } from '../../companies/company-list';
import { getVendorBillSchedule } from '../../companies/vendor-api';
import { blankForm, type CompanyForm } from '../../company-screens/create/company-form';
import { inputOf } from '../../company-screens/create/company-input';
import { NO_PLAN, showBlocks } from '../../company-screens/create/plan-blocks';
import { emptyProposedInvoice } from '../../contracts/contract-draft';
import { listFiles } from '../../files/file-api';
import { addLayer } from '../../kit/pop-ups/layers';
import type { TokenGetter } from '../../lib/requests/api';
import { liveNumber } from '../../state/ids';
import { listMembers } from '../../team/member-list';
import { listRoles } from '../../team/role-api';
import { getWork } from '../../work/work-api';
import { openNewCompany } from '../overlays/open-new-company';
import { go } from '../place/go';
import { openSection } from '../place/steps';
import type { State, Workspace } from '../state';
import { createWorkspace } from '../workspace';
import { createCompany } from './create-company';
import { continueAfterUpload, continuedTypes } from './uploads';

let w: Workspace;
let getToken: TokenGetter;
let refused: RegExp | null;
let client: CompanyForm;
let colleague: string;

beforeEach(async () => {
  const standIn = createStandIn();
  const session = await testSession(standIn, 'ana@x.co');
  ({ getToken } = session);
  refused = null;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) =>
    refused?.test(`${ask?.method} ${path}`)
      ? Response.json({ detail: 'No.' }, { status: 422 })
      : standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask)),
  );
  const me = await session.getMe();
  colleague = String((await listMembers(getToken)).find(({ id }) => id !== me.user.id)?.id);
  w = createWorkspace(
    { user: null, me, getToken } as unknown as AuthContextValue,
    new URL(`${TEST_ORIGIN}/app/companies`),
  );
  const blocks = [emptyProposedInvoice({ label: 'Design', amount: 900, estimateAmount: 30, estimateUnit: 'days' })];
  client = {
    ...blankForm('customer'),
    name: 'Ona',
    contact: { name: 'Pia', email: 'ap@ona.example', phone: '', jobTitle: '' },
    plan: showBlocks({ ...NO_PLAN, projectManagerId: String(me.user.id) }, 'milestone', blocks),
  };
});
afterEach(() => vi.unstubAllGlobals());

const create = (form: CompanyForm, attempt?: object) =>
  createCompany(w, inputOf(form, String(w.getState().server?.me.user.id), []), form, attempt);
const openLayer = () =>
  addLayer({ order: 1, root: document.body, trigger: null, modal: true, from: [], close: () => {}, leave: () => {} });
const file = new File(['x'], 'sow.docx');

it.each<[RegExp, Partial<CompanyForm>, string]>([
  [/POST .*contacts/, {}, 'Created Ona with a billing plan. The contact Pia was not saved: No.'],
  [
    /POST \/works$/,
    {},
    'Created Ona, but the work could not be created for the billing plan. The project was refused: No.',
  ],
  [/activate/, {}, 'confirm the billing plan. Billing schedule not activated yet: No. Open the work Money tab'],
  [/POST \/files/, { contract: { fileName: file.name, text: '', file } }, 'the contract file could not be stored: No.'],
  [/bill-schedule/, { type: 'supplier', monthlyBill: true }, 'The monthly bill reminder was not saved: No.'],
  [/vendor-invite/, { type: 'both', inviteLogin: true }, 'Login invite failed: No.'],
])('names a refused %s, goes on, and opens the company', async (request, more, text) => {
  refused = request;
  await create({ ...client, ...more });
  const { notice, lists, place, newCompany } = w.getState();
  expect(notice?.message).toContain(text);
  expect(lists.directory.value.companies[0]).toMatchObject({ name: 'Ona', id: place.openCompanyId });
  expect(newCompany).toBeNull();
});

it.each<[string, RegExp | null, string, Record<'company' | 'work', [string, number]>]>([
  ['both', null, 'Created Ona with a billing plan', { company: ['private', 1], work: ['private', 1] }],
  [
    'only the project',
    /companies.*access/,
    'plan. Ona is still public (No), so sow.docx was not stored. Choose who can see it in Manage access, then',
    { company: ['public', 0], work: ['private', 1] },
  ],
  [
    'only the client',
    /works.*access/,
    'plan. Its project is still public (No), so sow.docx was not stored. Choose',
    { company: ['private', 1], work: ['public', 0] },
  ],
  [
    'both, without the new owner',
    /PATCH/,
    'Its owner was not saved: No.',
    { company: ['private', 1], work: ['private', 1] },
  ],
])(
  'a private client: %s can be made private, and nothing else gets the contract',
  async (_, request, text, expected) => {
    refused = request;
    const contract = { fileName: file.name, text: '', file };
    await create({ ...client, visibility: 'private', ownerId: colleague, contract });
    const { notice, place, lists } = w.getState();
    expect(notice?.message).toContain(text);
    expect(notice?.tone).toBe(text.includes('still public') ? 'error' : 'info');
    const [companyId, workId] = [liveNumber(place.openCompanyId ?? ''), liveNumber(place.openWorkId ?? '')];
    const stateOf = async (kind: 'company' | 'work', id: number, { visibility = 'public' }) => [
      visibility,
      (await listFiles(kind, id, getToken)).length,
    ];
    expect({
      company: await stateOf('company', companyId, await getCompany(companyId, getToken)),
      work: await stateOf('work', workId, await getWork(workId, getToken)),
    }).toEqual(expected);
    expect(lists.works.value[0]?.visibility ?? 'public').toBe(expected.work[0]);
  },
);

it.each([
  ['stayed', () => {}],
  ['gone elsewhere', () => go(w, openSection('money'))],
])('keeps the login link of a new vendor whose invitation was not mailed, when the person has %s', async (_, move) => {
  const contact = { ...client.contact, email: 'pia@ona.invalid' };
  const inviteRoleId = String((await listRoles(getToken)).find(({ name }) => name === 'Finance')?.id);
  const creating = create({ ...client, type: 'supplier', contact, inviteLogin: true, inviteRoleId });
  move();
  await creating;
  const { notice, vendorLogin } = w.getState();
  expect(notice?.message).toBe('Created Ona. Login invite created, but the email did not send.');
  expect(vendorLogin).toMatchObject({ email: contact.email, setupLink: expect.stringContaining('/invite/') });
  expect((await listMembers(getToken)).find(({ email }) => email === contact.email)?.role).toBe('Finance');
});

it('gives a client a recipient of invoices, somebody who gets a copy, and a project with its manager', async () => {
  const copy = { ...client.contact, name: 'Jo', email: 'jo@ona.example' };
  await create({ ...client, copy, plan: { ...client.plan, projectManagerId: colleague } });
  const { place, lists } = w.getState();
  expect(await listContacts(liveNumber(place.openCompanyId ?? ''), getToken)).toMatchObject([
    { name: 'Pia', email: 'ap@ona.example', roles: ['Billing'] },
    { name: 'Jo', email: 'jo@ona.example', roles: ['Primary'] },
  ]);
  expect(lists.works.value[0]).toMatchObject({ name: 'Ona Agreement', ownerUserId: colleague });
});

it('gives a vendor one contact, a reminder on the chosen day, and no project', async () => {
  const monthly = { monthlyBill: true, monthlyBillDay: '12' };
  await create({ ...client, type: 'supplier', companyName: 'Ona Print', ...monthly });
  const { notice, place } = w.getState();
  expect([notice?.message, place.openWorkId]).toEqual(['Created Ona Print', null]);
  const companyId = liveNumber(place.openCompanyId ?? '');
  expect(await listContacts(companyId, getToken)).toMatchObject([{ name: 'Ona' }]);
  expect(await getVendorBillSchedule(companyId, getToken)).toMatchObject({ active: true, day_of_month: 12 });
});

it.each<[string, () => unknown]>([
  ['gone elsewhere', () => go(w, openSection('money'))],
  ['opened a dialog', () => onTestFinished(openLayer())],
])('only tells that a company was created when the person has %s', async (_, moveOn) => {
  const creating = create({ ...client, type: 'supplier' });
  moveOn();
  const { place } = w.getState();
  await creating;
  expect(w.getState()).toMatchObject({ place, slackLinkOffer: null, notice: { message: 'Created Ona' } });
});

it('brings a refused form back, but not over another one that is being filled in', async () => {
  refused = /POST \/companies$/;
  const creating = create(client);
  openNewCompany(w, { audience: 'vendors' });
  await creating;
  expect(w.getState().newCompany?.refused).toBeUndefined();
  w.setState({ newCompany: null });
  expect(w.getState().newCompany?.refused).toMatchObject({ form: client, why: 'No.' });
});

/** Loses the answers to these POST requests, and the read after each. */
function loseAnswers(isMeant: (path: string) => boolean) {
  const pass = fetch;
  let isLost = false;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const wasLost = isLost;
    isLost = ask?.method === 'POST' && isMeant(path);
    const answer = await pass(path, ask);
    if (isLost || wasLost) throw new TypeError('Failed to fetch');
    return answer;
  });
}

it('saves the second contact of a client also when the answer about the first was lost', async () => {
  let contacts = 0;
  loseAnswers((path) => path.endsWith('/contacts') && ++contacts === 1);
  await create({ ...client, copy: { ...client.contact, name: 'Jo', email: 'jo@ona.example' } });
  const companyId = liveNumber(w.getState().place.openCompanyId ?? '');
  expect(await listContacts(companyId, getToken)).toMatchObject([{ name: 'Pia' }, { name: 'Jo' }]);
});

it('finds a company whose answer was lost, when its form has come back and is sent again', async () => {
  const pass = fetch;
  loseAnswers(() => true);
  await create(client);
  vi.stubGlobal('fetch', pass);
  await create(client, w.getState().newCompany?.refused?.attempt);
  expect((await listCompanies(getToken)).filter(({ name }) => name === 'Ona')).toHaveLength(1);
  expect(w.getState().notice?.message).toBe('Created Ona with a billing plan');
});

it("takes an uploaded vendor contract to the vendors' dialog, and names it when there are more files", () => {
  continueAfterUpload(w, { type: 'ap_contract', files: [file] });
  expect(w.getState().notice?.message).toBe('Opening vendor create from contract');
  continueAfterUpload(w, { type: 'ap_contract', files: [file, new File(['Annex'], 'annex.pdf')] });
  expect(w.getState().notice?.message).toMatch(new RegExp(`^Opening vendor create from contract. Only .?${file.name}`));
  expect(w.getState()).toMatchObject({
    place: { nav: 'money', moneyDirectory: 'vendors' },
    newCompany: { audience: 'vendors', seedContractFile: file },
  });
});

it.each([
  ['Administrator', 'ar_contract ap_contract receipt bill'],
  ['Finance', 'receipt bill'],
  ['Business', 'ar_contract ap_contract receipt'],
  ['Vendor', 'receipt'],
  ['Business', 'ar_contract ap_contract', ['manage_companies']],
])('%s goes on with an uploaded document of the types %s', (role, types, permissions?: string[]) => {
  const server = { me: { user: { role, permissions } } } as State['server'];
  expect(continuedTypes({ ...w.getState(), server }).join(' ')).toBe(types);
});
