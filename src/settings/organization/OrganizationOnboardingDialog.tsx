/*
 * Leads through two steps: entering a website to extract details from, then reviewing those
 * details and completing them. `extract` puts what it found into `edited` and moves on to the
 * review; `complete` sends the result along with `shown`, the record the edits are based on.
 * Closing the dialog counts as skipping. The dialog does not close itself after either, since the
 * callbacks do that.
 */
import { useEffect, useRef, useState } from 'react';
import { SecondaryButton, SubmitButton } from '../../kit/Button';
import { TextField } from '../../kit/fields/Field';
import { SparklesIcon } from '../../kit/icons';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import type { OrganizationProfile } from '../../lib/requests/organization-api';
import type { FormEdit } from '../../lib/requests/same-record';
import { extractOrganizationDetails } from './extract-details';
import { type Message, MessageModal } from './MessageModal';
import { inputsOf } from './organization-fields';
import { AddressInputs, LogoPicture } from './profile-fields';

const TITLE = 'Set up your organization';

type OnboardingProps = {
  organization: OrganizationProfile;
  /** Without `getToken`, the details are guessed from the address. */
  getToken?: TokenGetter;
  /** `onComplete` and `onSkip` close the dialog on success, and show their own failure. */
  onComplete: (edit: FormEdit<OrganizationProfile>) => Promise<unknown>;
  onSkip: () => Promise<unknown>;
};

export function OrganizationOnboardingDialog({ organization, getToken, onComplete, onSkip }: OnboardingProps) {
  const [step, setStep] = useState<'website' | 'review'>('website');
  // Kept apart from `edited`, because it is the address to extract from. It enters the record only
  // if the website field is still empty on completion.
  const [website, setWebsite] = useState(organization.website ?? '');
  const [edited, setEdited] = useState(organization);
  /** The organization that the edits started from. */
  const [shown, setShown] = useState(organization);
  const [summary, setSummary] = useState<string[]>([]);
  const [message, setMessage] = useState<Message>();
  const { busy, busyWith, save } = useSaving<'skip' | 'complete'>();
  // The extraction has a lock of its own, so that a slow website can be skipped.
  const extracting = useSaving();
  // Each step attaches this to its own first field: the company website, then the company name.
  const firstField = useRef<HTMLInputElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step has a first field of its own.
  useEffect(() => {
    // While a message is open, the focus must not be pulled out of it. Closing it changes
    // `message`, which runs the effect again and brings the focus back to the field.
    if (!message) firstField.current?.focus();
  }, [step, message]);

  // 'US' stands in only for a null or undefined country; an empty string stays empty. It is worked
  // out on each render and not written to `edited`, yet `complete` sends it, because it sends
  // `profile`.
  const profile = { ...edited, country: edited.country ?? 'US' };
  const input = inputsOf(profile, (changes) => setEdited({ ...edited, ...changes }));

  async function extract() {
    const found = await extractOrganizationDetails(website, edited, getToken);
    // Set on every attempt, so a run without a message also clears the previous one.
    setMessage(found.message);
    // Has to come before the return below: even when no profile was found, a record that came back
    // is the one later edits must be compared with.
    if (found.stored) setShown(found.stored);
    // Without a profile the person stays on the website step, with the typed address and earlier
    // edits intact.
    if (!found.profile) return;
    setEdited(found.profile);
    setSummary(found.summary ?? []);
    setStep('review');
  }
  // An empty website field falls back to the address from the first step: if 'company.example' was
  // entered there and the field is then cleared in the review, 'company.example' is still sent.
  const complete = () =>
    onComplete({
      shown,
      typed: { ...profile, website: profile.website || website, onboardingCompleted: true },
      // Lets `onComplete` put a merged record into the form. Both states have to change together,
      // or the next attempt would send the new values with an outdated starting point.
      show(merged, stored) {
        setEdited(merged);
        setShown(stored);
      },
    });
  const skip = () => void save(onSkip, 'skip');

  return (
    <>
      <Dialog
        label={TITLE}
        title={
          <>
            <span className="block font-medium text-accent-ink text-xs">Welcome to Plovrin</span> {TITLE}
          </>
        }
        detail="These details appear on the invoices you send. Enter your website and we’ll fill in as much as we can — or skip and finish later in Settings."
        busy={busy || extracting.busy}
        onClose={skip}
        onSubmit={() => (step === 'website' ? extracting.save(extract) : save(complete, 'complete'))}
        firstFocus={() => firstField.current}
        footer={
          <>
            {step === 'review' && (
              <SecondaryButton className="mr-auto" disabled={busy} onClick={() => setStep('website')}>
                Back
              </SecondaryButton>
            )}
            <SecondaryButton disabled={busy} busy={busyWith === 'skip'} onClick={skip}>
              Skip for now
            </SecondaryButton>
            {step === 'website' ? (
              <SubmitButton disabled={busy || !website.trim()} busy={extracting.busy}>
                <SparklesIcon size={14} />
                {extracting.busy ? 'Extracting…' : 'Extract from website'}
              </SubmitButton>
            ) : (
              <SubmitButton formNoValidate disabled={busy} busy={busyWith === 'complete'}>
                Save & continue
              </SubmitButton>
            )}
          </>
        }
      >
        {step === 'website' ? (
          <TextField
            ref={firstField}
            label="Company website"
            inputMode="url"
            autoCapitalize="none"
            placeholder="https://company.example"
            value={website}
            onChange={({ target }) => setWebsite(target.value)}
          />
        ) : (
          <div className="grid grid-cols-1 gap-4 sm:grid-cols-2">
            {summary.length > 0 && (
              <ul className="col-span-full flex flex-wrap gap-1.5">
                {summary.map((line) => (
                  <li
                    key={line}
                    className="rounded-sm bg-press px-1.5 py-0.5 text-2xs text-ink-2 [overflow-wrap:anywhere]"
                  >
                    {line}
                  </li>
                ))}
              </ul>
            )}
            <div className="col-span-full grid grid-cols-[auto_minmax(0,1fr)] items-end gap-4">
              <LogoPicture url={profile.logoUrl} without="Logo" />
              <TextField ref={firstField} label="Company name" {...input('name')} />
            </div>
            <TextField label="Phone" type="tel" {...input('phone')} />
            <TextField label="Email" type="email" {...input('email')} />
            <TextField label="Website" inputMode="url" {...input('website')} />
            <TextField label="Industry" {...input('industry')} />
            <AddressInputs
              legend="Address"
              names={{ street: 'Street', suite: 'Apt, suite (optional)', postalCode: 'Postal code' }}
              input={input}
            />
          </div>
        )}
      </Dialog>
      {message && <MessageModal {...message} onClose={() => setMessage(undefined)} />}
    </>
  );
}
