import type { ComponentProps, ReactNode } from 'react';

type ToolbarIconButtonProps = Omit<ComponentProps<'button'>, 'children' | 'className'> & {
  label: string;
  icon: ReactNode;
  pressed?: boolean;
  expanded?: boolean;
  danger?: boolean;
};

/** A button in the toolbar of a message or of the composer. They stand too close together for a wider touch area. */
export const ToolbarIconButton = ({ label, icon, pressed, expanded, danger, ...rest }: ToolbarIconButtonProps) => (
  <button
    type="button"
    aria-label={label}
    title={label}
    aria-pressed={pressed}
    aria-expanded={expanded}
    className={`-outline-offset-2 inline-flex pointer-coarse:size-9 size-7 shrink-0 items-center justify-center rounded-md text-ink-2 transition-colors disabled:pointer-events-none disabled:opacity-45 aria-expanded:bg-press aria-pressed:bg-accent-soft aria-pressed:text-accent-ink ${
      danger ? 'hover:bg-danger-soft hover:text-danger' : 'hover:bg-press hover:text-ink'
    }`}
    {...rest}
  >
    {icon}
  </button>
);
