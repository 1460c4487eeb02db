import type { BillRequest } from '../../src/bills/bill-request-list.ts';
import type { SignatureResendResult } from '../../src/esign/signature-records.ts';
import type { LibraryDocument } from '../../src/files/stored-file.ts';
import type { Negotiation } from '../../src/negotiation/review-records.ts';
import { PASSWORD } from '../../stand-in/stand-in.ts';
import type { Site } from './measure.ts';

/** Signs in to the demo business by requests alone, so that the visitor's browser stays signed out. */
async function openLibrary({ visitor: { request } }: Site) {
  const signIn = await request.post('/identitytoolkit.googleapis.com/v1/accounts:signInWithPassword', {
    data: { email: 'ana@x.co', password: PASSWORD },
  });
  const headers = { Authorization: `Bearer ${(await signIn.json()).idToken}` };
  const library: LibraryDocument[] = await (await request.get('/api/files/library', { headers })).json();
  return { request, headers, library };
}

/** Gives a new link to a demo request that is waiting for a signature. */
export async function signingLink(site: Site): Promise<string> {
  const { request, headers, library } = await openLibrary(site);
  const waiting = library.find(
    ({ signature_status }) => signature_status === 'opened' || signature_status === 'pending',
  );
  const resend = `/api/signature-requests/${waiting?.signature_batch_id}/resend`;
  const { signers }: SignatureResendResult = await (await request.post(resend, { headers, data: {} })).json();
  return new URL(signers?.[0]?.signing_url ?? '').pathname;
}

/** Gives the link of a demo request for a bill. */
export async function billLink(site: Site): Promise<string> {
  const { request, headers } = await openLibrary(site);
  const requests: BillRequest[] = await (await request.get('/api/bills/requests', { headers })).json();
  return requests.find(({ expired }) => !expired)?.link ?? '';
}

/** Gives the link of the demo review. */
export async function reviewLink(site: Site): Promise<string> {
  const { request, headers, library } = await openLibrary(site);
  const file = library.find(({ filename }) => filename === 'Berth map agreement.pdf');
  const { link }: Negotiation = await (await request.get(`/api/files/${file?.id}/negotiate`, { headers })).json();
  return new URL(link ?? '').pathname;
}
