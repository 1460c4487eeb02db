/*
 * Reads and saves the organization's `require_mfa` flag, with an absent flag taken as `false`.
 */
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { apiChange } from '../../lib/requests/writes';

const read = (getToken: TokenGetter) => apiGet<{ require_mfa?: boolean }>('/organization', getToken);

/** Whether the organization requires two-step verification of every member. */
export const getRequireMfa = async (getToken: TokenGetter) => Boolean((await read(getToken)).require_mfa);

/**
 * Returns the flag from the result of the change and not the argument, so a caller can show what
 * was stored.
 */
export async function saveRequireMfa(require_mfa: boolean, getToken: TokenGetter) {
  const saved = await apiChange('PATCH', '/organization', { require_mfa }, getToken, { read: () => read(getToken) });
  return Boolean(saved.require_mfa);
}
