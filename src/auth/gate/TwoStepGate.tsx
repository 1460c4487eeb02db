import { MfaChallenge } from '../two-step/MfaChallenge';
import { MfaEnroll } from '../two-step/MfaEnroll';
import { SignInCheck } from '../two-step/SignInCheck';
import type { View } from './view';

/** The two-step screen that a person must pass before the page opens. */
export function TwoStepGate({ view, onPassed }: { view: View; onPassed: () => void }) {
  if (view === 'enrolment') return <MfaEnroll onDone={onPassed} />;
  if (view === 'sign-in-check') return <SignInCheck onDone={onPassed} />;
  return <MfaChallenge onDone={onPassed} risky={view === 'risky-challenge'} />;
}
