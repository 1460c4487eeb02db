import type { Organization } from '../../data/people.ts';
import type { Call } from '../../routing/records.ts';
import { type KeptRequest, type KeptSigner, renewLink } from '../../signatures/requests.ts';

export const signingUrl = (c: Call, { token }: KeptSigner) => new URL(`/sign/${token}`, c.req.url).href;

/** Mails a signer a new link. No mail reaches an address that ends in ".invalid". */
export function invite(c: Call, organization: Organization, request: KeptRequest, signer: KeptSigner) {
  renewLink(organization.id, signer);
  const signing_url = signingUrl(c, signer);
  const email_sent = !signer.email.endsWith('.invalid');
  if (email_sent) c.var.messages.send(signer.email, request.subject, signing_url);
  return { email: signer.email, email_sent, signing_url };
}
