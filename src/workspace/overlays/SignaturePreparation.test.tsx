import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { asked, openWorkspace, standIn } from '../../../tests/open-workspace';
import { askToSign, signAs } from '../../../tests/signing';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { listDocuments } from '../../files/file-api';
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
  return { w, id, signAsKim };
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
