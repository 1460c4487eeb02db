import { type MeRecord, meFromApi } from '../src/auth/me.ts';
import type { createStandIn } from '../stand-in/stand-in.ts';

/** The site's origin in tests. */
export const TEST_ORIGIN = 'http://site.test';

/** Signs a person in at the test's own stand-in. */
export async function testSession(standIn: ReturnType<typeof createStandIn>, email: string) {
  standIn.signIn.add({ email, password: 'secret1' });
  const signIn = `${TEST_ORIGIN}/identitytoolkit.googleapis.com/v1/accounts:signInWithPassword`;
  const body = JSON.stringify({ email, password: 'secret1' });
  const { idToken } = await (await standIn.fetch(new Request(signIn, { method: 'POST', body }))).json();
  const headers = { Authorization: `Bearer ${idToken}` };
  const getMe = async (): Promise<MeRecord> =>
    meFromApi(await (await standIn.fetch(new Request(`${TEST_ORIGIN}/api/me`, { headers }))).json());
  return { getToken: async (): Promise<string> => idToken, getMe };
}
