import { isApiConfigured } from '../lib/build-settings';
import { readStored, writeStored } from '../lib/device/stored';
import { apiPost, send, type TokenGetter } from '../lib/requests/api';
import { ApiError, errorFromResponse, UNREACHABLE } from '../lib/requests/api-error';

const MIN_PASSWORD_LENGTH = 8;
const FLAG = 'plovrin.signup';

/** What is wrong with a new password, if anything. */
export function passwordProblem(password: string, confirmation: string): string | undefined {
  if (password.length < MIN_PASSWORD_LENGTH) return `Use at least ${MIN_PASSWORD_LENGTH} characters.`;
  if (password !== confirmation) return 'The two passwords do not match.';
}

/** Marks a sign-up as pending in this browser session, to be completed after the first sign-in. */
export const markSigningUp = () => void writeStored(FLAG, '1', 'sessionStorage');
export const isSigningUp = () => readStored(FLAG, 'sessionStorage') === '1';
export const clearSigningUp = () => void writeStored(FLAG, null, 'sessionStorage');

export const offersSignup = (phoneBuild: boolean, open: boolean) => !phoneBuild && open;

/** Whether the server takes new accounts. */
export async function signupOpen(): Promise<boolean> {
  if (!isApiConfigured) return false;
  try {
    const answer = await send('/signup', { headers: { Accept: 'application/json' } });
    return answer.ok && (await answer.json()).open === true;
  } catch {
    return false;
  }
}

/** Posts without the auth and client headers, because nobody is signed in yet. */
async function post(path: string, body: object) {
  if (!isApiConfigured) throw new ApiError(0, UNREACHABLE);
  const headers = { Accept: 'application/json', 'Content-Type': 'application/json' };
  const answer = await send(path, { method: 'POST', headers, body: JSON.stringify(body) });
  if (!answer.ok) throw await errorFromResponse(answer);
}

export const signUp = (email: string, password: string, name: string) =>
  post('/signup', { email: email.trim(), password, display_name: name.trim() });
export const resendSignup = (email: string) => post('/signup/resend', { email: email.trim() });
export const completeSignup = (getToken: TokenGetter) => apiPost('/signup/complete', {}, getToken);

/** Completes the sign-up that is under way on this device, if any. */
export async function finishSignup(getToken: TokenGetter) {
  if (!isSigningUp()) return;
  await completeSignup(getToken);
  clearSigningUp();
}
