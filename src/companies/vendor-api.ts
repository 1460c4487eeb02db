import { apiGet, apiPost, type TokenGetter } from '../lib/requests/api';
import { writeOnce } from '../lib/requests/write-once';
import { apiChange } from '../lib/requests/writes';

/** Whether a vendor can sign in. */
export type VendorPresence = {
  /** The vendor's contact address. */
  email: string | null;
  /** The address belongs to a member of this organization. */
  on_team: boolean;
  signed_in: boolean;
  /** The address has an account with the product, here or elsewhere. */
  on_platform: boolean;
  role?: string | null;
};

export type VendorInviteResult = {
  already_member: boolean;
  /** Null when the server's answer was lost, so that nobody knows whether the e-mail went out. */
  email_sent: boolean | null;
  /** A one-time link for choosing a password; present when the e-mail could not be sent. */
  setup_link?: string | null;
  /** What the server said when it added them but failed all the same. */
  reason?: string;
};

/** The monthly reminder that asks a vendor for a bill. */
export type VendorBillSchedule = { active: boolean; day_of_month: number | null; last_sent_on: string | null };

export function vendorTeamLabel({ email, on_team, signed_in, on_platform, role }: VendorPresence): string {
  if (!email) return 'No email yet';
  if (on_team) return [signed_in ? 'On the team' : 'Invited', role].filter(Boolean).join(' · ');
  return on_platform ? 'On Plovrin, not on this team' : 'Not on Plovrin';
}

export const getVendorPresence = (companyId: number, getToken: TokenGetter) =>
  apiGet<VendorPresence>(`/companies/${companyId}/vendor-presence`, getToken);

/** Without a role the server chooses one. */
export function inviteVendorToTeam(companyId: number, getToken: TokenGetter, { roleId }: { roleId?: number } = {}) {
  const path = `/companies/${companyId}/vendor-invite`;
  const body = Number.isFinite(roleId) ? { role_id: roleId } : {};
  const send = () => apiPost<VendorInviteResult>(path, body, getToken);
  async function check(reason?: string) {
    const { on_team } = await getVendorPresence(companyId, getToken);
    return on_team ? { answer: { already_member: false, email_sent: null, reason } } : 'missing';
  }
  return writeOnce<VendorInviteResult>({ place: path, body, adds: false, prepare: () => check, send }, getToken);
}

export const getVendorBillSchedule = (companyId: number, getToken: TokenGetter) =>
  apiGet<VendorBillSchedule>(`/companies/${companyId}/bill-schedule`, getToken);
export const saveVendorBillSchedule = (
  companyId: number,
  body: Pick<VendorBillSchedule, 'active' | 'day_of_month'>,
  getToken: TokenGetter,
) =>
  apiChange('PUT', `/companies/${companyId}/bill-schedule`, body, getToken, {
    read: () => getVendorBillSchedule(companyId, getToken),
  });

/** Which documents a contractor has provided, and whether a 1099-NEC is due. Its texts are shown unchanged. */
export type VendorComplianceSummaryRow = {
  company_id: number;
  checklist_filled: number;
  checklist_total: number;
  checklist_status: string | null;
  nec_status: string | null;
};
export const listVendorChecklists = (getToken: TokenGetter) =>
  apiGet<VendorComplianceSummaryRow[]>('/companies/vendor-compliance-summary', getToken);
