import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import type { AuthContextValue } from '../../auth/AuthProvider';
import { listContacts } from '../../companies/company-api';
import { blankForm, type CompanyForm } from '../../company-screens/create/company-form';
import { inputOf } from '../../company-screens/create/company-input';
import { NO_PLAN, showBlocks } from '../../company-screens/create/plan-blocks';
import { emptyProposedInvoice } from '../../contracts/contract-draft';
import type { TokenGetter } from '../../lib/requests/api';
import { liveNumber } from '../../state/ids';
import { openNewCompany } from '../overlays/open-new-company';
import type { Workspace } from '../state';
import { createWorkspace } from '../workspace';
import { createCompany } from './create-company';
import { continueAfterUpload } from './uploads';

let w: Workspace;
let getToken: TokenGetter;
let refused: RegExp | null;
let client: CompanyForm;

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

const create = (form: CompanyForm) => createCompany(w, inputOf(form, '', []), form);
const file = new File(['x'], 'sow.docx');

it.each<[RegExp, Partial<CompanyForm>, string]>([
  [/POST .*contacts/, {}, 'Created Ona with a billing plan. The contact Pia was not saved: No.'],
  [
    /POST \/works$/,
    {},
    'Created Ona, but the work could not be created for the billing plan. The project was refused: No.',
  ],
  [/activate/, {}, 'confirm the billing plan Billing schedule not activated yet: No. Open the work Money tab'],
  [/access/, { visibility: 'private' }, 'Its owner and who can see it were not saved: No. Set them'],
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

it('gives a vendor one contact and no project', async () => {
  await create({ ...client, type: 'supplier', companyName: 'Ona Print', monthlyBill: true });
  const { notice, place } = w.getState();
  expect([notice?.message, place.openWorkId]).toEqual(['Created Ona Print', null]);
  expect(await listContacts(liveNumber(place.openCompanyId ?? ''), getToken)).toMatchObject([{ name: 'Ona' }]);
});

it('brings a refused form back, but not over another one that is being filled in', async () => {
  refused = /POST \/companies$/;
  const creating = create(client);
  openNewCompany(w, { audience: 'vendors' });
  await creating;
  expect(w.getState().newCompany?.refused).toBeUndefined();
  w.setState({ newCompany: null });
  expect(w.getState().newCompany?.refused).toEqual({ form: client, why: 'No.' });
});

it("takes an uploaded vendor contract to the vendors' dialog", () => {
  continueAfterUpload(w, { type: 'ap_contract', files: [file] });
  expect(w.getState()).toMatchObject({
    place: { nav: 'money', moneyDirectory: 'vendors' },
    newCompany: { audience: 'vendors', seedContractFile: file },
  });
});
