import { type ChangeEvent, type ReactNode, useState } from 'react';
import { useNavigate } from 'react-router';
import { SubmitButton } from '../../kit/Button';
import { chipClass } from '../../kit/fields/choices';
import { FormError, TextArea, TextField } from '../../kit/fields/Field';
import { ArrowRightIcon } from '../../kit/icons';
import { useSaving } from '../../kit/use-saving';
import { useUnsaved } from '../../kit/use-unsaved';
import { isEqual } from '../../lib/is-equal';
import { EARLY_ACCESS_FEATURES, type EarlyAccessRequest, submitEarlyAccess } from './early-access-api';
import { PhotoField } from './PhotoField';

const EMPTY = { name: '', company: '', email: '', isDecisionMaker: null, features: [], notes: '' };

export function EarlyAccessForm({ source }: { source: string }) {
  const navigate = useNavigate();
  const [form, setForm] = useState<EarlyAccessRequest>({ ...EMPTY, source });
  const change = (changes: Partial<EarlyAccessRequest>) => setForm((now) => ({ ...now, ...changes }));
  const { busy, error, save } = useSaving({
    staysBusy: true,
    onDone: () => void navigate('/?earlyAccess=thanks', { replace: true }),
  });
  useUnsaved(!busy && !isEqual(form, { ...EMPTY, source }));
  const text = (name: 'name' | 'company' | 'email' | 'notes') => ({
    name,
    value: form[name],
    onChange: (event: ChangeEvent<{ value: string }>) => change({ [name]: event.target.value }),
  });
  const { features, isDecisionMaker } = form;
  const toggle = (key: string) =>
    change({ features: features.includes(key) ? features.filter((one) => one !== key) : [...features, key] });

  return (
    <form
      onSubmit={(event) => {
        event.preventDefault();
        void save(() => submitEarlyAccess(form));
      }}
    >
      <div className="grid max-h-[min(70dvh,36rem)] grid-cols-1 gap-4 overflow-y-auto px-6 py-5">
        <TextField label="Name" {...text('name')} required autoComplete="name" placeholder="Your name" />
        <TextField
          label="Company"
          {...text('company')}
          required
          autoComplete="organization"
          placeholder="Company name"
        />
        <TextField
          label="Work email"
          {...text('email')}
          type="email"
          required
          autoComplete="email"
          placeholder="you@company.example"
        />
        <fieldset className="mt-2 grid min-w-0 grid-cols-1 gap-4">
          <legend className="caps mb-3 text-ink-3">Optional</legend>
          <Chips
            question="Are you a decision maker for this?"
            label="Decision maker"
            hint="Leave blank if you prefer not to say."
          >
            {[true, false].map((answer) => (
              <Chip
                key={String(answer)}
                label={answer ? 'Yes' : 'No'}
                isOn={isDecisionMaker === answer}
                onPress={() => change({ isDecisionMaker: isDecisionMaker === answer ? null : answer })}
              />
            ))}
          </Chips>
          <Chips question="Features you're interested in">
            {EARLY_ACCESS_FEATURES.map(({ key, label }) => (
              <Chip key={key} label={label} isOn={features.includes(key)} onPress={() => toggle(key)} />
            ))}
          </Chips>
          <TextArea label="Additional notes" {...text('notes')} rows={3} placeholder="Anything else we should know?" />
          <PhotoField photo={form.photo} onChange={(photo) => change({ photo })} />
        </fieldset>
      </div>
      {/* The error stands outside the scrolling area, where it is always in sight. */}
      <div className="grid gap-3 border-line border-t px-6 py-4">
        <FormError>{error && `Your signup was not saved. ${error}`}</FormError>
        <SubmitButton size="lg" busy={busy}>
          {busy ? 'Saving…' : 'Request early access'}
          {!busy && <ArrowRightIcon size={16} />}
        </SubmitButton>
        <p className="text-center text-ink-3 text-xs">No spam. No card required.</p>
      </div>
    </form>
  );
}

type ChipsProps = { question: string; label?: string; hint?: string; children: ReactNode };

const Chips = ({ question, label = question, hint, children }: ChipsProps) => (
  <fieldset aria-label={label} className="text-xs">
    <legend className="mb-1.5 font-medium text-ink">{question}</legend>
    <div className="flex flex-wrap gap-1.5">{children}</div>
    {hint && <p className="mt-1.5 text-ink-3">{hint}</p>}
  </fieldset>
);

const Chip = ({ label, isOn, onPress }: { label: string; isOn: boolean; onPress: () => void }) => (
  <button type="button" aria-pressed={isOn} onClick={onPress} className={chipClass(isOn)}>
    {label}
  </button>
);
