import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { asked, openWorkspace, standIn } from '../../../tests/open-workspace';
import { testSession } from '../../../tests/session';
import { askToSign, signAs } from '../../../tests/signing';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { getSignatureRequestSharing } from '../../esign/signature-api';
import { listDocuments, type StoredFile } from '../../files/file-api';
import { apiPost } from '../../lib/requests/api';
import { WorkspaceProvider } from '../workspace';
import { SignaturePreparation } from './SignaturePreparation';

async function stage(name: string) {
  const { w } = await openWorkspace('ana@x.co', '/app/documents');
  const { server } = w.getState();
  const getToken = server?.getToken ?? (async () => '');
  const id = (await listDocuments(getToken)).find(({ filename }) => filename === name)?.id ?? 0;
  render(
    <AuthContext value={server as unknown as AuthContextValue}>
      <WorkspaceProvider value={w}>
        <SignaturePreparation />
      </WorkspaceProvider>
    </AuthContext>,
  );
  async function signAsKim() {
    await askToSign(id, ['kim@x.co'], getToken);
    await signAs('kim@x.co', standIn);
  }
  return { w, id, getToken, signAsKim };
}
const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));

it('asks before a signed document is sent again, and prepares nothing while that can’t be read', async () => {
  const { w, id, signAsKim } = await stage('Mutual NDA.docx');
  await signAsKim();
  const created = () => asked.filter((request) => request === 'POST /signature-requests').length;

  standIn.next(`GET /api/files/${id}/versions`, { status: 500, detail: 'Out of order.' });
  w.setState({ signatureIntent: { fileIds: [id] } });
  await waitFor(() => expect(w.getState().notice?.message).toBe('Out of order.'));
  w.setState({ signatureIntent: { fileIds: [id] } });
  await screen.findByText('Mutual NDA.docx (version 1) is signed: a new request replaces the signed copy.');
  await press('Cancel');
  expect([w.getState().signatureIntent, created()]).toEqual([null, 1]);
  w.setState({ signatureIntent: { fileIds: [id] } });
  await press('Continue');
  await screen.findByRole('dialog', { name: 'Send for e-signature' });
  await waitFor(() => expect(created()).toBe(2));
});

it('tells of a signature that a colleague has obtained during the preparation, and then sends', async () => {
  const name = 'Kelluna Outfitters master agreement.pdf';
  const { w, id, signAsKim } = await stage(name);
  w.setState({ signatureIntent: { fileIds: [id] } });
  await screen.findByDisplayValue('petra@kelluna.example');
  await signAsKim();
  await press('Send');
  await screen.findByText(new RegExp(`^${name} .version 1. is signed: a new request replaces the signed copy`));
  await press('Send');
  await waitFor(() => expect(w.getState().notice?.message).toBe('Signing link sent to petra@kelluna.example'));
});

it('keeps a private document private when it is corrected and sent again, also to whoever sent it first', async () => {
  const { w, id, getToken } = await stage('Kelluna Outfitters master agreement.pdf');
  const finance = await testSession(standIn, 'finance+ana@x.co');
  const admin = await testSession(standIn, 'admin+ana@x.co');
  const ana = { userId: `${w.getState().server?.me.user.id}`, name: 'Ana', role: 'Access' };
  await askToSign(id, ['kim@x.co'], finance.getToken, [ana]);
  const cover = { page: 0, x: 10, y: 10, width: 5, height: 5 };
  const corrected = await apiPost<StoredFile>(`/files/${id}/pdf-edit`, { covers: [cover], texts: [] }, getToken);
  const isListedFor = async (person: typeof finance) =>
    (await listDocuments(person.getToken)).some((document) => document.id === corrected.id);
  expect([await isListedFor(finance), await isListedFor(admin)]).toEqual([true, false]);

  w.setState({ signatureIntent: { fileIds: [corrected.id] } });
  await screen.findByDisplayValue('petra@kelluna.example');
  await press('Send');
  await waitFor(() => expect(w.getState().notice?.message).toBe('Signing link sent to petra@kelluna.example'));
  expect([await isListedFor(finance), await isListedFor(admin)]).toEqual([true, false]);
});

it('sends a document of a private upload batch only for the eyes of those who may open that batch', async () => {
  const { w, id, getToken } = await stage('Sorrelby Marina NDA.pdf');
  w.setState({ signatureIntent: { fileIds: [id] } });
  await screen.findByRole('region', { name: 'Pages' });
  await press('Send');
  await waitFor(() => expect(w.getState().notice?.message).toMatch(/^Signing link sent/));
  const sent = (await listDocuments(getToken)).find((document) => document.id === id);
  const { access } = await getSignatureRequestSharing(Number(sent?.signature_batch_id), getToken);
  expect([sent?.signature_batch_visibility, access[0]?.name]).toEqual(['private', 'Bea Lindt']);
});

it.each([
  { what: 'a public document', name: 'Mutual NDA.docx', isAsked: true },
  { what: 'one that is private to fewer people', name: 'Mutual NDA.docx', access: [], isAsked: true },
  { what: 'one that is private to the same people', name: 'Berth map agreement.pdf', isAsked: false },
  { what: 'a public one by somebody without colleagues', name: 'Mutual NDA.docx', isAlone: true, isAsked: false },
  { what: 'others as the person chose', name: 'Mutual NDA.docx', visibility: 'private' as const, isAsked: false },
])('asks before a private document is sent together with $what: $isAsked', async (other) => {
  const { w, id, getToken } = await stage('Sorrelby Marina NDA.pdf');
  const otherId = (await listDocuments(getToken)).find(({ filename }) => filename === other.name)?.id ?? 0;
  if (other.access) await askToSign(otherId, ['kim@x.co'], getToken, other.access);
  if (other.isAlone) w.setState(({ data }) => ({ data: { ...data, teamMembers: data.teamMembers.slice(0, 1) } }));
  w.setState({ signatureIntent: { fileIds: [id, otherId], visibility: other.visibility } });
  if (other.isAsked) {
    await screen.findByText(
      'One of these documents is private. Sent together, all of them will be open to the same few people only.',
    );
    await press('Continue');
  }
  await screen.findByRole('region', { name: 'Pages' });
});

it.each([
  { was: 'public', access: undefined, visibility: 'public' },
  { was: 'private', access: [], visibility: 'private' },
])('sends a $was document again as $visibility for somebody who may not read its signing', async (sharing) => {
  const { w, id, getToken } = await stage('Kelluna Outfitters master agreement.pdf');
  await askToSign(id, ['kim@x.co'], getToken, sharing.access);
  const answerOf = fetch;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) =>
    path === `/files/${id}/signature` ? Response.json({}, { status: 403 }) : answerOf(path, ask),
  );
  w.setState({ signatureIntent: { fileIds: [id] } });
  await screen.findByDisplayValue('petra@kelluna.example');
  await press('Send');
  await waitFor(() => expect(w.getState().notice?.message).toMatch(/^Signing link sent/));
  const sent = (await listDocuments(getToken)).find((document) => document.id === id);
  expect(sent?.signature_batch_visibility).toBe(sharing.visibility);
});
