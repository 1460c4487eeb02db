/*
 * Picks the two-step form for the current gate and puts a title above it. Each form reports
 * completion through the same callback, with which the frame leaves the gate and loads the account
 * again.
 */
import type { ReactNode } from 'react';
import { SheetTitle } from '../Sheet';
import { MfaChallenge } from '../two-step/MfaChallenge';
import { MfaEnroll } from '../two-step/MfaEnroll';
import { SignInCheck } from '../two-step/SignInCheck';
import type { View } from './view';

/** The two-step screen that a person must pass before the page opens. */
export function TwoStepGate({ view, onPassed }: { view: View; onPassed: () => void }) {
  if (view === 'enrolment')
    return (
      <Titled title="Set up two-step verification">
        <MfaEnroll onDone={onPassed} />
      </Titled>
    );
  if (view === 'sign-in-check')
    return (
      <Titled title="Confirm it's you">
        <SignInCheck onDone={onPassed} />
      </Titled>
    );
  // Both challenge views end here and differ only in `risky`. Any other view would land here too,
  // so callers must check for a gate first.
  return (
    <Titled title="Two-step verification">
      <MfaChallenge onDone={onPassed} risky={view === 'risky-challenge'} />
    </Titled>
  );
}

const Titled = ({ title, children }: { title: string; children: ReactNode }) => (
  <>
    <SheetTitle title={title} />
    <div className="mt-4">{children}</div>
  </>
);
