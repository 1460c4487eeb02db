import type { ComponentProps } from 'react';
import { XIcon } from './icons';

const BASE =
  'inline-flex shrink-0 items-center justify-center whitespace-nowrap font-medium transition-colors select-none disabled:not-aria-busy:pointer-events-none disabled:not-aria-busy:opacity-45 aria-busy:cursor-wait';
const SIZES = {
  sm: 'h-6 gap-1 rounded-sm px-2 text-2xs',
  md: 'h-8 gap-1.5 rounded-md px-3 text-sm',
  /** Forms that fill a page of their own. */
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

/** The look of a button, for a link that is drawn as one. */
export const buttonClass = (look: Look, size: Size = 'md', className = '') =>
  `${BASE} ${SIZES[size]} ${LOOKS[look]} ${className}`;

type ButtonProps = Omit<ComponentProps<'button'>, 'type'> & {
  /** Working: it can't be pressed, but keeps its full colour. */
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
/** Its title is its name too. */
export const GhostButton = (props: Omit<ButtonProps, 'busy'>) => (
  <Button look="ghost" aria-label={props.title} {...props} />
);
export const DeleteButton = (props: Omit<ButtonProps, 'children'>) => (
  <Button look="delete" {...props}>
    {props.busy ? 'Deleting…' : 'Delete'}
  </Button>
);

/** Filled red: only to confirm what can't be taken back. */
export const DangerButton = (props: ButtonProps) => <Button look="danger" {...props} />;

/** The one button that sends a form; Enter presses it too. */
export const SubmitButton = (props: Omit<ButtonProps, 'onClick'>) => <Button look="primary" type="submit" {...props} />;

/** Looks like a link and does something on this page. */
export const LinkButton = ({ className = '', ...rest }: Omit<ButtonProps, 'size' | 'busy'>) => (
  <button
    type="button"
    className={`font-medium text-accent-ink hover:underline disabled:text-ink-3 disabled:no-underline ${className}`}
    {...rest}
  />
);

/** An icon alone: the name is read out and shown as a tooltip. */
export const IconButton = ({ name, className = 'size-8', ...rest }: ComponentProps<'button'> & { name: string }) => (
  <button
    type="button"
    aria-label={name}
    title={name}
    className={`tap inline-flex shrink-0 items-center justify-center rounded-md text-ink-3 transition-colors hover:bg-press hover:text-ink disabled:pointer-events-none disabled:opacity-45 ${className}`}
    {...rest}
  />
);

/** The corner control of every dialog. */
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
