import { type RefObject, useEffect } from 'react';
import { SubmitButton } from '../../kit/Button';
import { Checkbox, TextField } from '../../kit/fields/Field';
import { Note } from '../../kit/Note';
import { typedCode } from './mfa-rules';

type CodeInputProps = {
  label?: string;
  value: string;
  onChange: (code: string) => void;
  ref: RefObject<HTMLInputElement | null>;
};

/** A field for a 6-digit code, with the numeric keyboard and one-time-code autofill on phones. */
export function CodeInput({ label = '6-digit code', value, onChange, ref }: CodeInputProps) {
  // `autoFocus` would scroll past the instructions above the field.
  useEffect(() => ref.current?.focus({ preventScroll: true }), [ref]);
  return (
    <TextField
      label={label}
      ref={ref}
      inputMode="numeric"
      autoComplete="one-time-code"
      required
      value={value}
      onChange={(event) => onChange(typedCode(event.target.value))}
      className="font-mono tracking-[0.25em]"
    />
  );
}

export const TrustDevice = (box: { checked: boolean; onChange: (checked: boolean) => void }) => (
  <Checkbox label="Trust this device for 30 days" {...box} />
);

type CheckButtonProps = { busy: boolean; code: string; children?: string };

export const CheckButton = ({ busy, code, children = 'Continue' }: CheckButtonProps) => (
  <SubmitButton size="lg" className="w-full" busy={busy} disabled={!code.trim()}>
    {busy ? 'Checking…' : children}
  </SubmitButton>
);

export const UnusualSignIn = () => (
  <Note tone="warning">
    This sign-in is from a country your account hasn't been used from lately, so we need to check it's you — even on a
    device you trust.
  </Note>
);
