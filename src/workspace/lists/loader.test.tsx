import { expect, it, vi } from 'vitest';
import {
  AT_START,
  asked,
  holdAnswer,
  openWorkspace,
  refuseOnce,
  settled,
  standIn,
  stop,
} from '../../../tests/open-workspace';
import { patchCompany } from '../../companies/company-api';
import { MFA_GATE_EVENT } from '../../lib/requests/two-step';
import { liveNumber } from '../../state/ids';
import { patchWork } from '../../work/work-api';
import { addWorkComment, workSaving } from '../actions/works';
import { go } from '../place/go';
import type { Place } from '../place/place';
import { closeCompany, openCompany, openSection, openSettingsSection } from '../place/steps';
import { openSearch } from '../search/shortcut';
import type { Lists } from '../state';
import { reload } from './loader';

it('asks for nothing that settings do not need', async () => {
  await openWorkspace('ana@x.co', '/app/settings/users');
  expect(asked).toEqual([...AT_START, 'GET /companies', 'GET /contacts', 'GET /approvals']);
});

it('keeps a list up to date from its first visit on, and asks for nothing twice after a rest', async () => {
  const { w, start, newMe } = await openWorkspace('ana@x.co', '/app/settings/users');
  go(w, openSection('orders'));
  await settled();
  go(w, openSettingsSection('Users'));
  await settled();
  expect(w.getState().lists.works.state).toBe('ready');

  stop();
  asked.length = 0;
  start();
  await settled();
  expect(asked).toEqual([]);

  reload(w, 'purchaseRequests');
  await settled();
  expect(asked).toEqual(['GET /approvals', 'GET /purchase-requests']);

  asked.length = 0;
  await newMe();
  await settled();
  expect(asked).toEqual(expect.arrayContaining([...AT_START, 'GET /works', 'GET /invoices']));
});

/** Lets minutes pass before the person acts. Gives the requests that follow. */
async function pass(minutes: number, act: () => unknown) {
  const now = Date.now() + minutes * 60_000;
  vi.spyOn(Date, 'now').mockReturnValue(now + 1);
  asked.length = 0;
  await act();
  await settled();
  return asked;
}

it('reads what a screen, a new invoice or the search shows again when it opens, if that is older than a minute', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/money');
  expect(await pass(0, () => go(w, openSection('companies')))).not.toContain('GET /companies');
  expect(await pass(1, () => go(w, openSection('money')))).toEqual(
    expect.arrayContaining(['GET /companies', 'GET /invoices', 'GET /bills']),
  );
  expect(asked).not.toContain('GET /organization');
  const offered = ['GET /works', 'GET /companies', 'GET /contacts'];
  expect(await pass(1, () => w.setState({ invoicePanel: { kind: 'create' } as never }))).toEqual(offered);
  expect(await pass(1, () => w.setState({ invoicePanel: null }))).toEqual([]);
  expect(await pass(1, () => openSearch(w))).toEqual(
    expect.arrayContaining([...offered, 'GET /invoices', 'GET /bills']),
  );
  vi.restoreAllMocks();
});

it.each<[string, string, (lists: Lists) => { id: string }[], keyof Place]>([
  ['/works', '/app/work', ({ works }) => works.value, 'openWorkId'],
  ['/companies', '/app/companies', ({ directory }) => directory.value.companies, 'openCompanyId'],
  ['/invoices', '/app/money', ({ invoices }) => invoices.value, 'selectedInvoiceId'],
  ['/bills', '/app/money?section=bills', ({ bills }) => bills.value, 'selectedBillId'],
  ['/invoice-templates', '/app/settings/templates', ({ templates }) => templates.value, 'openTemplateId'],
])(
  'reads %s again on the way back from a record, once, if that is older than a minute',
  async (list, path, rows, id) => {
    const { w } = await openWorkspace('ana@x.co', path);
    const open = async () => {
      go(w, { [id]: rows(w.getState().lists)[0]?.id });
      await settled();
    };
    const goBack = async () => {
      window.history.back();
      await vi.waitFor(() => expect(w.getState().place[id]).toBeNull());
    };
    await open();
    expect(await pass(0, goBack)).not.toContain(`GET ${list}`);
    await open();
    expect(await pass(1, goBack)).toContain(`GET ${list}`);
    expect(asked).toEqual([...new Set(asked)]);
    vi.restoreAllMocks();
  },
);

it('does not read templates while one is open and the page comes back into sight: it may be half changed here', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/settings/templates');
  const comeBack = () => w.setState(({ timesBackInSight }) => ({ timesBackInSight: timesBackInSight + 1 }));
  expect(await pass(1, comeBack)).toContain('GET /invoice-templates');
  go(w, { openTemplateId: w.getState().lists.templates.value[0]?.id });
  expect(await pass(1, comeBack)).toEqual([]);
  vi.restoreAllMocks();
});

it('keeps old rows when a list can not be loaded again, and says why when there are none', async () => {
  standIn.next('/api/works', { status: 500, detail: 'Out of order.' });
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  const works = () => w.getState().lists.works;
  expect(works()).toMatchObject({ state: 'failed', why: 'Out of order.', value: [] });
  reload(w, 'works');
  await settled();
  const { value } = works();
  expect(value.length).toBeGreaterThan(0);
  standIn.next('/api/works', { status: 500 });
  reload(w, 'works');
  await settled();
  expect(works()).toMatchObject({ state: 'ready', value });
});

it('shows a list that the person may not read as empty, but keeps its rows during a two-step check', async () => {
  standIn.next('/api/invoices', { status: 403 });
  standIn.next('/api/contacts', { status: 403 });
  const { w } = await openWorkspace('ana@x.co', '/app');
  const { invoices, directory, works } = w.getState().lists;
  expect(invoices).toMatchObject({ state: 'ready', value: [] });
  expect(directory).toMatchObject({ state: 'ready', value: { contacts: [] } });
  expect(directory.value.companies).not.toEqual([]);
  expect(works.value).not.toEqual([]);

  for (const [code, value] of [
    ['mfa_required', works.value],
    [undefined, []],
  ] as const) {
    standIn.next('/api/works', { status: 403, code });
    reload(w, 'works');
    await settled();
    expect(w.getState().lists.works).toMatchObject({ state: 'ready', value });
  }
});

it('shows no comments on a company whose comments the person may not read', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/companies');
  const companyId = w.getState().lists.directory.value.companies[0]?.id ?? '';
  standIn.next(`/api/companies/${liveNumber(companyId)}/comments`, { status: 403 });
  go(w, openCompany(companyId));
  await settled();
  // Without the company's id, the screen would wait for its comments without end.
  expect(w.getState().lists.companyComments).toMatchObject({ state: 'ready', value: { companyId, comments: [] } });
});

it('drops the answer to an older question', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  const { server, lists } = w.getState();
  const [work] = lists.works.value;
  if (!server || !work) throw new Error('There is no project');
  const answer = holdAnswer('/api/works');
  reload(w, 'works');
  await patchWork(liveNumber(work.id), { name: 'Renamed' }, server.getToken);
  reload(w, 'works');
  await settled();
  const newer = w.getState().lists.works.value;
  expect(newer.map(({ name }) => name)).toContain('Renamed');
  answer();
  await settled();
  expect(w.getState().lists.works.value).toBe(newer);
});

it('shows a new comment before all records have loaded again, beside what was saved while it was read', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  const work = w.getState().lists.works.value[0];
  if (!work) throw new Error('There is no project');
  const shown = () => w.getState().lists.works.value.find(({ id }) => id === work.id);
  const [record, list] = [holdAnswer(`GET /api/works/${liveNumber(work.id)}`), holdAnswer('GET /api/works')];
  await addWorkComment(w, work, 'Hello');
  await workSaving(w, work).send({ name: 'Renamed' }, work);
  record();
  await vi.waitFor(() => expect(shown()?.comments.map(({ body }) => body)).toContain('Hello'));
  expect(shown()?.name).toBe('Renamed');
  list();
  await settled();
});

it('asks for the comments of a company each time that it is opened', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/companies');
  const [company] = w.getState().lists.directory.value.companies;
  if (!company) throw new Error('There is no company');
  go(w, openCompany(company.id));
  go(w, closeCompany);
  await settled();
  // A list closed before its response must not stay "loading": the realtime connection would wait for it.
  expect(w.getState().lists.companyComments.state).toBe('ready');
  for (const step of [openCompany(company.id), closeCompany, openCompany(company.id)]) {
    go(w, step);
    await settled();
  }
  expect(asked.filter((request) => request.includes('comments'))).toHaveLength(3);
});

it('lets a vendor search the bills, wherever they are', async () => {
  const { w } = await openWorkspace('vendor+ana@x.co', '/app/settings/payment-methods');
  expect(asked).not.toContain('GET /bills');
  openSearch(w);
  await settled();
  expect(asked.slice(AT_START.length)).toEqual(['GET /bills/requests', 'GET /bills']);
});

it('shows a write whose fate was unknown as soon as the server answers again', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/companies');
  const { server, lists } = w.getState();
  const id = liveNumber(lists.directory.value.companies[0]?.id ?? '');
  if (!server) throw new Error('There is no server');
  standIn.next(`/api/companies/${id}`, 'lost');
  refuseOnce(`GET /companies/${id}`);
  await expect(patchCompany(id, { name: 'Renamed' }, server.getToken)).rejects.toThrow();
  const names = () => w.getState().lists.directory.value.companies.map(({ name }) => name);
  await vi.waitFor(() => expect(names()).toContain('Renamed'), 5000);
});

it('keeps what Today shows while the network is not back yet', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app');
  const reports = () => w.getState().lists.statusReports;
  const before = reports().value;
  expect(before).not.toEqual([]);
  standIn.next('/api/invoices/status-report/ready', { status: 500 });
  reload(w, 'statusReports');
  await settled();
  expect(reports().value).toBe(before);
});

it('asks once who the person is now when shown rows are refused', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  const onGate = vi.fn();
  window.addEventListener(MFA_GATE_EVENT, onGate);
  for (const _ of [1, 2]) {
    standIn.next('/api/works', { status: 403 });
    reload(w, 'works');
    await settled();
  }
  expect(onGate).toHaveBeenCalledOnce();
  window.removeEventListener(MFA_GATE_EVENT, onGate);
});
