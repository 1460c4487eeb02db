import type { ComponentProps } from 'react';
import { XIcon } from './icons';

const BASE =
  'inline-flex shrink-0 items-center justify-center whitespace-nowrap font-medium transition-colors select-none disabled:not-aria-busy:pointer-events-none disabled:not-aria-busy:opacity-45 aria-busy:cursor-wait';
const SIZES = {
  sm: 'h-6 gap-1 rounded-sm px-2 text-2xs',
  md: 'h-8 gap-1.5 rounded-md px-3 text-sm',
  /** The large size is for forms that fill a page of their own. */
  lg: 'h-10 gap-2 rounded-md px-4 text-base',
};
const LOOKS = {
  primary: 'bg-accent text-on-accent shadow-raise hover:bg-accent-hover active:bg-accent-press',
  secondary: 'border border-edge bg-panel text-ink shadow-raise hover:bg-hover active:bg-press',
  ghost: 'text-ink-2 hover:bg-press hover:text-ink',
  delete: 'text-danger hover:bg-danger-soft',
  danger: 'bg-danger-fill text-white shadow-raise hover:bg-danger-fill-hover',
};
type Look = keyof typeof LOOKS;
type Size = keyof typeof SIZES;

/** The classes of a button, for a link that should look like a button. */
export const buttonClass = (look: Look, size: Size = 'md', className = '') =>
  `${BASE} ${SIZES[size]} ${LOOKS[look]} ${className}`;

type ButtonProps = Omit<ComponentProps<'button'>, 'type'> & {
  /** A busy button can't be pressed, but keeps its full colour. */
  busy?: boolean;
  size?: Size;
};

const Button = ({
  look,
  size,
  busy = false,
  disabled,
  className,
  ...rest
}: ButtonProps & { look: Look; type?: 'submit' }) => (
  <button
    type="button"
    disabled={disabled || busy}
    aria-busy={busy || undefined}
    className={buttonClass(look, size, className)}
    {...rest}
  />
);

export const PrimaryButton = (props: ButtonProps) => <Button look="primary" {...props} />;
export const SecondaryButton = (props: ButtonProps) => <Button look="secondary" {...props} />;
/** A borderless button whose `title` is also its accessible name. */
export const GhostButton = (props: ButtonProps) => <Button look="ghost" aria-label={props.title} {...props} />;
export const DeleteButton = (props: Omit<ButtonProps, 'children'>) => (
  <Button look="delete" {...props}>
    {props.busy ? 'Deleting…' : 'Delete'}
  </Button>
);

/** A filled red button, only for confirming what can't be undone. */
export const DangerButton = (props: ButtonProps) => <Button look="danger" {...props} />;

/** The button that submits its form, also when Enter is pressed in a field. */
export const SubmitButton = (props: Omit<ButtonProps, 'onClick'>) => <Button look="primary" type="submit" {...props} />;

/** A button that looks like a link. */
export const LinkButton = ({ className = '', ...rest }: Omit<ButtonProps, 'size' | 'busy'>) => (
  <button
    type="button"
    className={`font-medium text-accent-ink hover:underline disabled:text-ink-3 disabled:no-underline ${className}`}
    {...rest}
  />
);

/** A button with only an icon. `name` is its accessible name and its tooltip. */
export const IconButton = ({ name, className = 'size-8', ...rest }: ComponentProps<'button'> & { name: string }) => (
  <button
    type="button"
    aria-label={name}
    title={name}
    className={`tap inline-flex shrink-0 items-center justify-center rounded-md text-ink-3 transition-colors hover:bg-press hover:text-ink disabled:pointer-events-none disabled:opacity-45 ${className}`}
    {...rest}
  />
);

/** The close button in the corner of every dialog. */
export const ModalCloseButton = ({
  onClose,
  disabled = false,
  className = '',
}: {
  onClose: () => void;
  disabled?: boolean;
  className?: string;
}) => (
  <IconButton name="Close" onClick={onClose} disabled={disabled} className={`size-8 ${className}`}>
    <XIcon size={16} />
  </IconButton>
);
