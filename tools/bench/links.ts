import type { SignatureResendResult } from '../../src/esign/signature-records.ts';
import { PASSWORD } from '../../stand-in/stand-in.ts';
import type { Site } from './measure.ts';

/** Gives a new link to a demo request that is waiting for a signature. */
export async function signingLink({ visitor: { request } }: Site): Promise<string> {
  const signIn = await request.post('/identitytoolkit.googleapis.com/v1/accounts:signInWithPassword', {
    data: { email: 'ana@x.co', password: PASSWORD },
  });
  const headers = { Authorization: `Bearer ${(await signIn.json()).idToken}` };
  const library: { signature_status?: string; signature_batch_id?: number }[] = await (
    await request.get('/api/files/library', { headers })
  ).json();
  const waiting = library.find(
    ({ signature_status }) => signature_status === 'opened' || signature_status === 'pending',
  );
  const resend = `/api/signature-requests/${waiting?.signature_batch_id}/resend`;
  const { signers }: SignatureResendResult = await (await request.post(resend, { headers, data: {} })).json();
  return new URL(signers[0]?.signing_url ?? '').pathname;
}
