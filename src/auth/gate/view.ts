import type { AuthContextValue } from '../AuthProvider';
import type { MeRecord } from '../me';
import { mfaGated, mustEnrollNow } from '../two-step/mfa-rules';

/** A two-step screen that blocks the page until the user completes it. */
type Gate = 'challenge' | 'risky-challenge' | 'enrolment' | 'sign-in-check';
/** What a page that requires sign-in is showing. */
export type View = 'waiting' | 'signed-out' | 'not-invited' | 'failed' | 'open' | Gate;

const GATES: View[] = ['challenge', 'risky-challenge', 'enrolment', 'sign-in-check'] satisfies Gate[];
export const isGate = (view: View): view is Gate => GATES.includes(view);

/** The gate that the server demands, either in the /me record or in the code with which it refused /me. */
function neededGate(me: MeRecord | null, refusal: string | null, now = Date.now()): Gate | undefined {
  if (refusal === 'mfa_required') return 'challenge';
  if (refusal === 'mfa_enrollment_required') return 'enrolment';
  if (refusal === 'sign_in_check_required') return 'sign-in-check';
  const mfa = me?.mfa;
  if (!mfa || !mfaGated(mfa, now)) return undefined;
  if (mfa.enrolled && !mfa.verified) return mfa.sign_in_check ? 'risky-challenge' : 'challenge';
  return mustEnrollNow(mfa, now) ? 'enrolment' : 'sign-in-check';
}

type Session = Pick<
  AuthContextValue,
  'configured' | 'loading' | 'user' | 'me' | 'meLoading' | 'meError' | 'notInvited' | 'meRefusal'
>;

export function nextView(session: Session, before: View, hasApi: boolean): View {
  if (!session.configured) return hasApi ? 'signed-out' : 'open';
  if (session.loading) return 'waiting';
  if (!session.user) return 'signed-out';
  // A gate stays until it is completed: a reloaded /me must not close the recovery codes, which are shown only once.
  if (isGate(before)) return before;
  const gate = neededGate(session.me, session.meRefusal);
  if (gate) return gate;
  if (session.meLoading) return before === 'open' ? 'open' : 'waiting';
  if (session.meError !== null) return session.notInvited ? 'not-invited' : 'failed';
  return 'open';
}
