import { apiPost, type TokenGetter } from '../../lib/requests/api';
import { ApiError } from '../../lib/requests/api-error';
import { getDeviceToken, setDeviceToken, setProof } from '../../lib/requests/two-step';

/** What an authenticator app needs: a link that it opens or scans, and the key in it for entry by hand. */
export type Enrollment = { otpauth_uri: string; secret: string };
type Passed = { proof: string };
/** A device that is not to be trusted gets no token. */
type PassedOnDevice = Passed & { device_token?: string | null };

/** Passes the check on, and keeps the proof that later requests carry. */
async function pass<T extends Passed>(path: string, body: object, getToken: TokenGetter): Promise<T> {
  const answer = await apiPost<T>(path, body, getToken);
  setProof(answer.proof);
  return answer;
}

export const startEnrollment = (getToken: TokenGetter) => apiPost<Enrollment>('/me/mfa/enroll', {}, getToken);

export async function confirmEnrollment(userId: string, code: string, remember: boolean, getToken: TokenGetter) {
  const body = { code, remember_device: remember };
  const answer = await pass<PassedOnDevice & { recovery_codes: string[] }>('/me/mfa/enroll/confirm', body, getToken);
  // A token of the authenticator app before this one is worth nothing now.
  setDeviceToken(userId, answer.device_token);
  return answer;
}

export async function verifyCode(userId: string, code: string, remember: boolean, getToken: TokenGetter) {
  const answer = await pass<PassedOnDevice>('/me/mfa/verify', { code, remember_device: remember }, getToken);
  if (answer.device_token) setDeviceToken(userId, answer.device_token);
  return answer;
}

/** Whether this device is trusted and no code is needed. */
export async function verifyTrustedDevice(userId: string, getToken: TokenGetter): Promise<boolean> {
  const token = getDeviceToken(userId);
  if (!token) return false;
  try {
    await pass('/me/mfa/verify', { device_token: token }, getToken);
    return true;
  } catch (failure) {
    const stillTrusted = failure instanceof ApiError && failure.code === 'mfa_code_needed';
    if (!stillTrusted) setDeviceToken(userId, null);
    return false;
  }
}

export const redeemRecoveryCode = (code: string, getToken: TokenGetter) =>
  pass('/me/mfa/recover', { recovery_code: code }, getToken);

export async function disableMfa(userId: string, code: string, getToken: TokenGetter) {
  await apiPost('/me/mfa/disable', { code }, getToken);
  setProof(null);
  setDeviceToken(userId, null);
}

/** Every device asks for a code again at its next sign-in, this one too. */
export async function forgetDevices(userId: string, getToken: TokenGetter) {
  await pass('/me/mfa/forget-devices', {}, getToken);
  setDeviceToken(userId, null);
}

export const newRecoveryCodes = (code: string, getToken: TokenGetter) =>
  apiPost<{ recovery_codes: string[] }>('/me/mfa/recovery-codes', { code }, getToken);

/** For an administrator: the member sets two-step verification up anew. */
export const resetMemberMfa = (memberId: number, getToken: TokenGetter) =>
  apiPost(`/members/${memberId}/mfa/reset`, {}, getToken);

export const sendSignInCode = (getToken: TokenGetter) => apiPost('/me/sign-in-check/send', {}, getToken);

export async function verifySignInCode(code: string, getToken: TokenGetter) {
  await pass('/me/sign-in-check/verify', { code: code.replace(/\s/g, '') }, getToken);
}
