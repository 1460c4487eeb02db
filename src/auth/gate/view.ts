import type { AuthContextValue } from '../AuthProvider';
import type { MeRecord } from '../me';
import { mfaGated, mustEnrollNow } from '../two-step/rules';

/** A two-step screen that stands before everything else until the person is done with it. */
export type Gate = 'challenge' | 'risky-challenge' | 'enrolment' | 'sign-in-check';
/** What a page shows that needs a person. */
export type View = 'waiting' | 'signed-out' | 'not-invited' | 'failed' | 'open' | Gate;

const GATES: View[] = ['challenge', 'risky-challenge', 'enrolment', 'sign-in-check'] satisfies Gate[];
export const isGate = (view: View): view is Gate => GATES.includes(view);

/** The gate that the server demands, by the me record or by refusing even that. */
export function neededGate(me: MeRecord | null, refusal: string | null, now = Date.now()): Gate | undefined {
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

/** What to show now, given what showed before. */
export function nextView(session: Session, before: View, hasApi: boolean): View {
  if (!session.configured) return hasApi ? 'signed-out' : 'open';
  if (session.loading) return 'waiting';
  if (!session.user) return 'signed-out';
  // Recovery codes are shown once: a new me record must not take the screen away.
  if (isGate(before)) return before;
  const gate = neededGate(session.me, session.meRefusal);
  if (gate) return gate;
  if (session.meLoading) return before === 'open' ? 'open' : 'waiting';
  if (session.meError !== null) return session.notInvited ? 'not-invited' : 'failed';
  return 'open';
}
