import type { VendorInviteResult } from '../../companies/vendor-api';
import { isVendorRole, type TeamRole } from '../../team/role-api';

/** What came of an invitation with the role `chosen`. `currentRole` is the role that the vendor has now. */
export function inviteResultText(result: VendorInviteResult, chosen: TeamRole, currentRole?: string | null) {
  if (result.already_member) {
    return currentRole
      ? `They are already on your team as ${currentRole}. Company type and login stay separate — change their role under People if needed.`
      : 'They are already on your team — keep their organization role. Share this vendor with them. If their email is a contact here, they can send bills themselves; Finance can also submit for this vendor.';
  }
  const portal = isVendorRole(chosen) ? 'They only see their own bills and expenses.' : undefined;
  if (result.setup_link) {
    return `The invitation email did not send. Send them this link to choose a password; it works once and expires in 7 days. ${portal ?? 'They join with full teammate access for the role you picked.'}`;
  }
  if (result.email_sent) return `Invitation emailed. ${portal ?? `They join as ${chosen.name}.`}`;
  return result.email_sent === null
    ? `They were added to the team. ${result.reason ?? 'Ask them whether the invitation email arrived.'}`
    : 'They were added to the team. The email could not be sent.';
}
