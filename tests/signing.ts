// Sends a document for signature and signs it, as people would, but without screens.
import { createSignatureRequest, sendSignatureRequest, updateSignatureRequest } from '../src/esign/signature-api';
import type { TokenGetter } from '../src/lib/requests/api';
import type { AccessGrant, Visibility } from '../src/state/sharing.ts';
import type { createStandIn } from '../stand-in/stand-in.ts';

/** Asks everybody at once. With `access`, the document is private to the sender and these people. */
export async function askToSign(fileId: number, emails: string[], getToken: TokenGetter, access?: AccessGrant[]) {
  const visibility: Visibility = access ? 'private' : 'public';
  const asked = { file_ids: [fileId], invoice_ids: [], batch_name: '', visibility, access };
  const { id } = await createSignatureRequest(asked, getToken);
  const signers = emails.map((email) => ({ name: '', email }));
  await updateSignatureRequest(
    id,
    {
      subject: 'Sign this',
      message: '',
      to_name: '',
      to_email: '',
      cc: '',
      batch_name: '',
      signers,
      routing: 'parallel',
      fields: [],
    },
    getToken,
  );
  await sendSignatureRequest(id, getToken);
}

/** Signs with the link that was last mailed to `email`. */
export async function signAs(email: string, { messages }: ReturnType<typeof createStandIn>) {
  const link = new URL(messages.findLast(({ to }) => to === email)?.content ?? '').pathname;
  await fetch(link, { method: 'POST', body: '{"values":{}}' });
}
