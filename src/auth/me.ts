import { apiGetQuietly, type TokenGetter } from '../lib/requests/api';
import { type Sparse, withDefaults } from '../lib/sparse';

/** The state of two-step verification for the account and the current sign-in. */
export type MfaStatus = {
  enrolled: boolean;
  /** Whether this sign-in has passed the check. */
  verified: boolean;
  required: boolean;
  /** The time until which the account may be used without two-step verification. */
  grace_until: string | null;
  /** Whether a code sent by e-mail must be entered first. */
  sign_in_check: boolean;
  recovery_codes_left: number;
};

export type OrganizationMembership = {
  id: number;
  name: string;
  role: string;
  can_change_roles: boolean;
  can_delete_org: boolean;
};

/** The signed-in user's record. */
export type MeRecord = {
  user: {
    id: number;
    email: string;
    display_name: string;
    role: string;
    permissions: string[];
    organization_id: number | null;
  };
  organizations: OrganizationMembership[];
  platform_admin: boolean;
  mfa?: MfaStatus;
};

export const currentOrganization = (me: MeRecord | null | undefined) =>
  me?.organizations.find(({ id }) => id === me.user.organization_id);

const NO_ROLE = { role: '', permissions: [] };
const NO_USER = { email: '', display_name: '', ...NO_ROLE };
const NO_MEMBERSHIP = { name: '', role: '', can_change_roles: false, can_delete_org: false };

/** The record as /me returns it. The server may leave out every field that is not an id. */
export type ApiMe = {
  user: Sparse<MeRecord['user'], keyof typeof NO_USER | 'organization_id'>;
  organizations?: Sparse<OrganizationMembership, keyof typeof NO_MEMBERSHIP>[] | null;
  platform_admin?: boolean | null;
  mfa?: MfaStatus | null;
};

export const meFromApi = ({ user, organizations, platform_admin, mfa }: ApiMe): MeRecord => ({
  user: {
    ...withDefaults(user, NO_USER),
    // Whoever was a vendor, and belongs to no organization any more, may found one.
    ...(!user.organization_id && !organizations?.length && NO_ROLE),
    organization_id: user.organization_id ?? null,
  },
  organizations: (organizations ?? []).map((one) => withDefaults(one, NO_MEMBERSHIP)),
  platform_admin: platform_admin ?? false,
  mfa: mfa ?? undefined,
});

export const getMe = async (getToken: TokenGetter) => meFromApi(await apiGetQuietly<ApiMe>('/me', getToken));
