import { timeAgo } from '../lib/formats/time-ago';
import { apiGet, type TokenGetter } from '../lib/requests/api';
import { type Sparse, withDefaults } from '../lib/sparse';
import type { TeamMember } from '../state/data';
import { roleName } from '../state/roles';

export type ApiMember = {
  id: number;
  display_name: string | null;
  email: string;
  role: string | null;
  role_id?: number | null;
  status: string;
  must_change_password: boolean;
  last_seen_at: string | null;
  mfa_enrolled?: boolean;
};

function statusOf({ status, must_change_password }: ApiMember): TeamMember['status'] {
  if (status !== 'active') return 'Disabled';
  return must_change_password ? 'Invited' : 'Active';
}

export const memberFromApi = (row: ApiMember, now?: Date): TeamMember => ({
  id: String(row.id),
  name: row.display_name?.trim() || row.email.split('@')[0] || row.email,
  email: row.email,
  role: roleName(row.role ?? ''),
  roleId: row.role_id ?? undefined,
  department: '',
  status: statusOf(row),
  lastActive: timeAgo(row.last_seen_at, now),
  mfaEnrolled: Boolean(row.mfa_enrolled),
});

export const listMembers = async (getToken: TokenGetter): Promise<ApiMember[]> =>
  (await apiGet<Sparse<ApiMember, 'email'>[]>('/members', getToken)).map((row) => withDefaults(row, { email: '' }));
