/*
 * Manages two-step verification from a single card. The mode decides which panel shows: the idle
 * buttons, the set-up, a form that asks for a code, or new recovery codes. Panels report back
 * through callbacks that change the mode, and reloadMe fetches the account again after a change so
 * that the status text and the offered buttons follow. Forgetting devices runs without leaving the
 * idle mode and reports through a note.
 */
import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import type { MfaStatus } from '../../auth/me';
import { CodeInput } from '../../auth/two-step/code-form';
import { MfaEnroll } from '../../auth/two-step/MfaEnroll';
import { disableMfa, forgetDevices, newRecoveryCodes } from '../../auth/two-step/mfa-api';
import { RecoveryCodes } from '../../auth/two-step/RecoveryCodes';
import { useCheck } from '../../auth/two-step/use-check';
import { SecondaryButton, SubmitButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { Note } from '../../kit/Note';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useSaving } from '../../kit/use-saving';
import { pluralize } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import { SettingsCard } from '../SettingsCard';

/** "enrolled" is the end of a set-up, while its recovery codes show: there is nothing left to cancel. */
type Mode = { at: 'idle' | 'enroll' | 'enrolled' | 'codes' | 'disable' } | { at: 'showCodes'; codes: string[] };

/**
 * For an enrolled account the text includes how many recovery codes are left. The remark that it
 * is required is added in both states, on or off.
 */
function statusText({ enrolled, required, recovery_codes_left: left }: MfaStatus) {
  const state = enrolled
    ? `On. You enter a code from your authenticator app when you sign in. ${pluralize(left, 'recovery code')} left.`
    : 'Off. Turn it on to ask for a code from an authenticator app (such as Google Authenticator) when you sign in.';
  return required ? `${state} Required for your account.` : state;
}

export function TwoStepSettings() {
  const { me, user, getToken, reloadMe } = useAuth();
  // The codes live inside the mode, so they are dropped from state as soon as the mode changes.
  const [mode, setMode] = useState<Mode>({ at: 'idle' });
  const [hasForgotten, setHasForgotten] = useState(false);
  const { busy, error, setError, save } = useSaving({ onDone: () => setHasForgotten(true) });
  // Opening a panel removes the button that was just pressed, so focus needs keeping on a mode
  // change as well as during a save.
  const area = useKeptFocus<HTMLDivElement>(busy || mode.at !== 'idle');
  // Stands below the hooks, since React needs the same hooks to run on every render, also while
  // the account is not there yet.
  if (!me?.mfa || !user || !getToken) return null;

  // Clears the error and the success note of an earlier action so that they don't show over the
  // next panel. The mode with codes is excluded by type because it can't be entered without them.
  const enter = (at: Exclude<Mode['at'], 'showCodes'>) => {
    setError(null);
    setHasForgotten(false);
    setMode({ at });
  };
  const cancel = () => enter('idle');
  // Used after a change on the server, unlike cancel, which only returns to the idle buttons.
  const finish = () => {
    cancel();
    reloadMe();
  };
  const forget = () => {
    // Hides the note of an earlier run, so that a second run which fails does not leave a success
    // message standing.
    setHasForgotten(false);
    return forgetDevices(user.uid, getToken);
  };
  return (
    <SettingsCard title="Two-step verification" detail={statusText(me.mfa)}>
      <div ref={area} className={`space-y-4 outline-none ${mode.at === 'idle' ? '' : 'max-w-90'}`}>
        {(mode.at === 'enroll' || mode.at === 'enrolled') && (
          <MfaEnroll
            onEnrolled={() => {
              // MfaEnroll is rendered for both modes at the same place, so React keeps it mounted
              // with its state while Cancel disappears. Going to idle here would remove it before
              // its recovery codes were read. The account is reloaded now, so onDone only has to
              // close the panel.
              enter('enrolled');
              reloadMe();
            }}
            onDone={cancel}
          />
        )}
        {mode.at === 'enroll' && <SecondaryButton onClick={cancel}>Cancel</SecondaryButton>}
        {mode.at === 'showCodes' && <RecoveryCodes codes={mode.codes} doneLabel="Done" onDone={finish} />}
        {mode.at === 'codes' && (
          <CodeForm
            text="Enter a code from your authenticator app. Your current recovery codes will stop working."
            submitLabel="Get new codes"
            send={(_, code, getToken) => newRecoveryCodes(code, getToken)}
            onPassed={({ recovery_codes }) => setMode({ at: 'showCodes', codes: recovery_codes })}
            onCancel={cancel}
          />
        )}
        {mode.at === 'disable' && (
          <CodeForm
            text="Enter a code from your authenticator app to turn two-step verification off."
            submitLabel="Turn off"
            send={disableMfa}
            onPassed={finish}
            onCancel={cancel}
          />
        )}
        {mode.at === 'idle' &&
          (me.mfa.enrolled ? (
            <div className="flex flex-wrap gap-2">
              <SecondaryButton onClick={() => enter('codes')}>New recovery codes</SecondaryButton>
              <SecondaryButton onClick={() => enter('enroll')}>Change authenticator app</SecondaryButton>
              <SecondaryButton busy={busy} onClick={() => save(forget)}>
                Forget trusted devices
              </SecondaryButton>
              {!me.mfa.required && <SecondaryButton onClick={() => enter('disable')}>Turn off</SecondaryButton>}
            </div>
          ) : (
            <SecondaryButton onClick={() => enter('enroll')}>Turn on two-step verification</SecondaryButton>
          ))}
        {hasForgotten && (
          <Note tone="success" role="alert">
            Other devices will be asked for a code at their next sign-in.
          </Note>
        )}
        <FormError>{error}</FormError>
      </div>
    </SettingsCard>
  );
}

/**
 * Answer links the two callbacks: what send resolves to is what onPassed receives, such as the new
 * recovery codes.
 */
type CodeFormProps<Answer> = {
  text: string;
  submitLabel: string;
  send: (userId: string, code: string, getToken: TokenGetter) => Promise<Answer>;
  onPassed: (answer: Answer) => void;
  onCancel: () => void;
};

/**
 * Asks for a code and passes it to send together with the user id and token getter that useCheck
 * supplies. useCheck also holds the typed code, the busy state and the error, so a refused code
 * shows its error in this form and not in the card's own error line. A code of only spaces can't
 * be submitted.
 */
function CodeForm<Answer>({ text, submitLabel, send, onPassed, onCancel }: CodeFormProps<Answer>) {
  const { field, code, setCode, busy, error, submit } = useCheck();
  return (
    <form
      className="space-y-4"
      onSubmit={(event) => submit(event, (userId, getToken) => send(userId, code, getToken), onPassed)}
    >
      <p className="text-ink-2">{text}</p>
      <CodeInput ref={field} value={code} onChange={setCode} />
      <div className="flex gap-2">
        <SubmitButton busy={busy} disabled={!code.trim()}>
          {submitLabel}
        </SubmitButton>
        <SecondaryButton onClick={onCancel}>Cancel</SecondaryButton>
      </div>
      <FormError>{error}</FormError>
    </form>
  );
}
