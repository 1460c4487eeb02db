import { fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent, { type UserEvent } from '@testing-library/user-event';
import type { ComponentProps } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { deferred } from '../../../tests/deferred';
import { noTo } from '../../../tests/question';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { listCompanies } from '../../companies/company-list';
import type { StoredFile } from '../../files/file-api';
import { ConfirmHost } from '../../kit/pop-ups/ConfirmHost';
import { NewDocumentAssistant } from './NewDocumentAssistant';

let standIn: ReturnType<typeof createStandIn>;
/** The requests that created something. */
let sent: string[];
let user: UserEvent;
let addresses: number;
const onClose = vi.fn();
const onDone = vi.fn<(file: StoredFile) => void>();
const onRefresh = vi.fn();
/** The address of the person who is signed in. */
let person: string;
/** Further inputs of the dialog. */
let host: Partial<ComponentProps<typeof NewDocumentAssistant>>;

beforeEach(() => {
  standIn = createStandIn();
  sent = [];
  person = 'ana@x.co';
  host = {};
  addresses = 0;
  user = userEvent.setup({ applyAccept: false });
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    const request = new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask);
    if (request.method === 'POST' && !path.endsWith('classify')) {
      const body = typeof ask?.body === 'string' ? JSON.parse(ask.body) : {};
      const what = [body.filename ?? body.name, body.type, body.email];
      sent.push([path.replace(/\d+/, '…'), ...what].filter(Boolean).join(' '));
    }
    return standIn.fetch(request);
  });
  vi.spyOn(URL, 'createObjectURL').mockImplementation(() => `about:blank?${++addresses}`);
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation(() => void addresses--);
});
afterEach(() => {
  vi.clearAllMocks();
  vi.unstubAllGlobals();
});

async function open(...files: File[]) {
  const { getToken, getMe } = await testSession(standIn, person);
  const me = await getMe();
  return render(
    <AuthContext value={{ getToken, me } as unknown as AuthContextValue}>
      <NewDocumentAssistant
        templates={[{ id: '1', name: 'Monthly care', kind: 'invoice' }]}
        dropped={{ files, hasFolder: false }}
        onClose={onClose}
        onDone={onDone}
        onRefresh={onRefresh}
        {...host}
      />
    </AuthContext>,
  );
}
const file = (name: string) => new File(['…'], name, { type: 'image/png', lastModified: 1 });
const button = (name: string | RegExp, inside = document.body) => within(inside).findByRole('button', { name });
const press = async (name: string | RegExp, section?: string) =>
  user.click(await button(name, section ? screen.getByRole('region', { name: section }) : undefined));
const isPressed = async (name: string | RegExp) => (await button(name)).getAttribute('aria-pressed') === 'true';
const saying = (text: string | RegExp) => screen.findByText(text);

it('puts files with the client that they name, once however often it is asked to', async () => {
  const { unmount } = await open();
  await press(/^Upload file/);
  const chooser = screen.getByLabelText('Select files', { selector: 'input' });
  await user.upload(chooser, [file('Osterby Books agreement.png'), file('Osterby Books agreement.png')]);
  await user.upload(screen.getByLabelText('Select more', { selector: 'input' }), file('Appendix.png'));
  await press('Continue with 2 files');
  await saying('Suggested: AR contract. Change it if that’s wrong.');
  expect(await isPressed(/^AR contract/)).toBe(true);
  await press(/^Other/);
  await press('Continue');
  await saying('This looks like a document with Osterby Books — keep going?');
  const create = await button('Create document');
  let answer = () => {};
  standIn.next('/api/files/upload-url', { after: new Promise<void>((resolve) => (answer = resolve)) });
  fireEvent.click(create);
  fireEvent.click(create);
  await saying('Creating document…');
  expect(onDone).not.toHaveBeenCalled();
  answer();
  await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
  expect(onDone.mock.calls[0]?.[0]).toMatchObject({
    filename: 'Osterby Books agreement.png',
    purpose: 'contract',
    subject_type: 'company',
  });
  expect(sent).toEqual([
    '/files/upload-url Osterby Books agreement.png',
    '/files/…/complete',
    '/files/upload-url Appendix.png',
    '/files/…/complete',
  ]);
  unmount();
  expect(addresses).toBe(0);
});

it('goes on after a failure without making anything twice', async () => {
  await open(file('Newcomer Ltd.png'), file('Appendix.png'));
  await press('Continue with 2 files');
  await press('Continue');
  await waitFor(async () => expect(await isPressed('Create company')).toBe(true));
  expect(screen.getByRole<HTMLInputElement>('textbox', { name: 'Company name' }).value).toBe('Newcomer Ltd');
  await user.click(screen.getByLabelText('Type'));
  await user.click(screen.getByRole('option', { name: 'Supplier' }));
  await press('Add contact');
  expect(await button('Create document')).toHaveProperty('disabled', true);
  await user.type(screen.getByRole('textbox', { name: 'Name' }), 'Ira Fox');
  await user.type(screen.getByRole('textbox', { name: 'Email' }), 'ira@x.co');

  const api = fetch;
  let uploads = 0;
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    ask?.method === 'PUT' && ++uploads === 2 ? Promise.reject(new TypeError()) : api(path, ask),
  );
  await press('Create document');
  expect((await screen.findByRole('alert')).textContent).toBe('The upload could not reach storage');
  expect(onRefresh).toHaveBeenCalledOnce();
  expect(onDone).not.toHaveBeenCalled();
  await saying('This looks like a document with Newcomer Ltd — keep going?');

  await press('Create document');
  await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
  expect(sent).toEqual([
    '/companies Newcomer Ltd supplier',
    '/companies/…/contacts Ira Fox ira@x.co',
    '/files/upload-url Newcomer Ltd.png',
    '/files/…/complete',
    '/files/upload-url Appendix.png',
    '/files/upload-url Appendix.png',
    '/files/…/complete',
  ]);
});

it('leaves a newcomer’s files on their own for whoever may add no companies', async () => {
  person = 'finance+ana@x.co';
  await open(file('Newcomer Ltd.png'));
  await press('Continue');
  await press('Continue');
  await waitFor(async () => expect(await isPressed('Skip for now')).toBe(true));
  expect(screen.queryByRole('button', { name: 'Create company' })).toBeNull();
  await press('Use match', 'Client / vendor');
  await saying('No close match for “Newcomer Ltd”. Pick another or skip.');
  await press('Pick another');
  await press(/^Osterby Books/);
  await saying('This looks like a document with Osterby Books — keep going?');
  expect(screen.queryByRole('button', { name: 'Add contact' })).toBeNull();
  await press('Skip for now');
  await press('Create document');
  await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
  expect(onDone.mock.calls[0]?.[0]).toMatchObject({ purpose: 'library' });
});

it('asks before a listed client gets a second entry', async () => {
  await open(file('Newcomer Ltd.png'));
  render(<ConfirmHost />);
  await press('Continue');
  await press('Continue');
  fireEvent.change(await screen.findByLabelText('Company name'), { target: { value: 'Osterby Books' } });
  await user.click(await noTo('Create a second Osterby Books?', ['Create document']));
  expect(sent).toEqual([]);
  await press('Create document');
  await press('Create');
  await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
});

it('asks whoever may see no companies for none', async () => {
  person = 'finance+ana@x.co';
  await open(file('Scan.png'));
  standIn.next('/api/companies', { status: 403 });
  await press('Continue');
  await press('Continue');
  await waitFor(async () => expect(await isPressed('Skip for now')).toBe(true));
  expect(screen.queryByRole('alert')).toBeNull();
  expect((await button('Create document')).matches(':disabled')).toBe(false);
});

it.each([
  ['Customer', ['Net 15', 'EUR']],
  ['Both', ['Net 15', 'EUR']],
  ['Supplier', [undefined, undefined]],
])('gives a new company of the type %s the terms and currency %j', async (type, expected) => {
  host = { newClientTerms: { payment_terms: 'Net 15', currency: 'EUR' } };
  await open(file('Newcomer Ltd.png'));
  await press('Continue');
  await press('Continue');
  await user.click(await screen.findByLabelText('Type'));
  await user.click(screen.getByRole('option', { name: type }));
  await press('Create document');
  await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const made = (await listCompanies(getToken)).find(({ name }) => name === 'Newcomer Ltd');
  expect([made?.payment_terms, made?.currency]).toEqual(expected);
});

it.each([
  ['Osterby Books.png', 'Client / vendor', 'Pick another', 'Search companies'],
  ['Trail catalogue.png', 'Work (optional)', 'Pick work', 'Search work'],
])('stores %s nowhere that a search has hidden', async (name, section, pick, label) => {
  await open(file(name));
  await press('Continue');
  await press('Continue');
  await saying(/— keep going\?$/);
  await press(pick, section);
  await user.type(await screen.findByRole('searchbox', { name: label }), 'Corvane');
  expect(await button('Create document')).toHaveProperty('disabled', true);
});

it('proposes a work whose name comes close', async () => {
  await open(file('Trail catalogue final.png'));
  await press('Continue');
  await press('Continue');
  await saying('This looks like a document for Trail catalogue — keep going?');
  await press('Create document');
  await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
  expect(onDone.mock.calls[0]?.[0]).toMatchObject({ purpose: 'work_attachment', subject_type: 'work' });
  expect(sent).toEqual(['/files/upload-url Trail catalogue final.png', '/files/…/complete']);
});

it('proposes no work against the person’s own choice', async () => {
  await open(file('Trail catalogue.png'));
  let answerWorks = () => {};
  standIn.next('/api/works', { after: new Promise<void>((resolve) => (answerWorks = resolve)) });
  await press('Continue');
  await press('Continue');
  await press('Pick work');
  answerWorks();
  await screen.findByRole('searchbox', { name: 'Search work' });
  expect(await button('Create document')).toHaveProperty('disabled', true);
  await user.type(await screen.findByRole('searchbox', { name: 'Search work' }), 'a');
  const work = (await screen.findByRole('list', { name: 'Search work' })).querySelector('button');
  if (!work) throw new Error('No work is found');
  await user.click(work);
  expect(screen.getByRole('region', { name: 'Client / vendor', hidden: true })).toHaveProperty('inert', true);
  await press('Create document');
  await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
  expect(onDone.mock.calls[0]?.[0]).toMatchObject({ purpose: 'work_attachment', subject_type: 'work' });
});

it('starts from a template on a phone, and keeps it on its own', async () => {
  vi.stubGlobal('matchMedia', () => ({ matches: false, addEventListener() {}, removeEventListener() {} }));
  await open();
  await press(/^From a template/);
  await press('Use Monthly care');
  await saying('Started from a template — confirm the type.');
  expect(await button('Preview')).toBeTruthy();
  expect(await isPressed(/^Bill/)).toBe(true);
  await press('Continue');
  await saying(/^This looks like a Bill/);
  expect(await isPressed('Pick another')).toBe(true);
  await press('Skip for now');
  await press('Create document');
  await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
  expect(onDone.mock.calls[0]?.[0]).toMatchObject({ filename: 'Monthly care.pdf', purpose: 'library' });
});

it('takes what falls on the page, but no folders, and gives files back', async () => {
  await open();
  const drop = (entries: { file: File; isDirectory: boolean }[]) => {
    const items = entries.map(({ isDirectory }) => ({ kind: 'file', webkitGetAsEntry: () => ({ isDirectory }) }));
    const event = new Event('drop', { cancelable: true });
    const dataTransfer = { types: ['Files'], files: entries.map((entry) => entry.file), items };
    fireEvent(window, Object.assign(event, { dataTransfer }));
    return event.defaultPrevented;
  };
  expect(drop([{ file: file('Contracts'), isDirectory: true }])).toBe(true);
  expect((await screen.findByRole('alert')).textContent).toMatch(/^Folders can’t be added/);
  drop([
    { file: file('Contracts'), isDirectory: true },
    { file: file('Terms.png'), isDirectory: false },
  ]);
  await saying('Got Terms.png. Add more if you need to, then continue.');
  await press('Remove Terms.png');
  await saying('Drag and drop files here');
  expect(await button('Continue')).toHaveProperty('disabled', true);
  await user.keyboard('{Escape}');
  expect(onClose).toHaveBeenCalledOnce();
});

it.each([
  ['Harbor Books.png', 'This looks like a document — possibly with Harbor Books.'],
  ['Halverd.png', 'This looks like a document — possibly with Halverd.'],
])('chooses no client for %s, which shares only a word with some', async (name, text) => {
  await open(file(name));
  await press('Continue');
  await press('Continue');
  await saying(text);
});

it('lets the person choose a client whose name begins like the document’s', async () => {
  await open(file('Corvane menu photos.png'));
  await press('Continue');
  await press('Continue');
  await press(/^Corvane Brewing/);
  await saying('This looks like a document with Corvane Brewing — keep going?');
});

it('still proposes a work after the person has chosen among the companies', async () => {
  await open(file('Trail catalogue.png'));
  const works = deferred<void>();
  standIn.next('/api/works', { after: works.promise });
  await press('Continue');
  await press('Continue');
  await press('Skip for now');
  works.resolve();
  await saying('This looks like a document for Trail catalogue — keep going?');
});

it('says that the companies could not be loaded instead of finding no match', async () => {
  await open(file('Osterby Books.png'));
  standIn.next('/api/companies', { status: 500, detail: 'Out of order.' });
  await press('Continue');
  await press('Continue');
  expect((await screen.findByRole('alert')).textContent).toBe('Out of order.');
  expect(screen.queryByText(/No close match/)).toBeNull();
  await press('Try again');
  await saying('This looks like a document with Osterby Books — keep going?');
  expect(screen.queryByRole('alert')).toBeNull();
});

it('says that the projects could not be loaded, once the person asks for one', async () => {
  await open(file('Trail catalogue.png'));
  standIn.next('/api/works', { status: 500 });
  await press('Continue');
  await press('Continue');
  await press('Pick work');
  await saying(/^Your projects could not be loaded\./);
  await press('Try again');
  await screen.findByRole('searchbox', { name: 'Search work' });
});

it('hands on the types that its host takes, and keeps the others', async () => {
  host = { onContinueFlow: vi.fn(), continuedTypes: ['bill'] };
  const chosen = file('Osterby Books agreement.png');
  await open(chosen);
  await press('Continue');
  await saying(/^Suggested: AR contract/);
  await button('Continue');
  await press(/^Bill/);
  await press('Continue to bill');
  expect(host.onContinueFlow).toHaveBeenCalledExactlyOnceWith({ type: 'bill', files: [chosen] });
  expect(sent).toEqual([]);
});

it('asks again for a Google status that could not be read, and leads to the integrations when Gmail refuses', async () => {
  host = { onOpenIntegrations: vi.fn() };
  standIn.next('/api/integrations/google', { status: 500 });
  await open();
  expect(await screen.findAllByText('The connection could not be checked')).toHaveLength(2);
  await user.click(screen.getAllByRole('button', { name: 'Try again' })[0] as HTMLElement);
  await saying('Pick a file from Drive');
  standIn.next('/api/integrations/google/gmail/attachments', { status: 409, code: 'gmail_read_off', detail: 'Off.' });
  await press('Choose from Gmail');
  await press('Open Integrations');
  expect(host.onOpenIntegrations).toHaveBeenCalledOnce();
});

it('can be closed while Google’s picker does not load, and says so when it fails', async () => {
  const load = vi.fn((_: string, __: { onerror: () => void }) => {});
  vi.stubGlobal('gapi', { load });
  await open();
  await press('Choose from Drive');
  await waitFor(() => expect(load).toHaveBeenCalledOnce());
  await press('Cancel');
  expect(onClose).toHaveBeenCalledOnce();
  load.mock.calls[0]?.[1].onerror();
  await saying(/^Google’s file picker did not load\./);
  expect(await button('Choose from Drive')).toHaveProperty('disabled', false);
});
