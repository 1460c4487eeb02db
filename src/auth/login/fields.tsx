import { TextField } from '../../kit/fields/Field';

type FieldProps = { value: string; onText: (text: string) => void };

export const EmailField = ({ onText, ...field }: FieldProps & { autoFocus?: boolean }) => (
  <TextField
    label="Email"
    type="email"
    autoComplete="username"
    required
    onChange={(event) => onText(event.target.value)}
    {...field}
  />
);

/** `kind` tells the browser whether to fill in the saved password or to suggest a new one. */
export const PasswordField = ({
  kind,
  label = 'Password',
  onText,
  ...field
}: FieldProps & { kind: 'current' | 'new'; label?: string; hint?: string }) => (
  <TextField
    label={label}
    type="password"
    autoComplete={`${kind}-password`}
    required
    onChange={(event) => onText(event.target.value)}
    {...field}
  />
);
