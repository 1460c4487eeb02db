import type { SyntheticEvent } from 'react';
import { flushSync } from 'react-dom';
import { SecondaryButton } from '../Button';
import { RowMenu, RowMenuItem } from './RowMenu';

export type RowAction = { label: string; onClick: () => void; danger?: boolean; disabled?: boolean };

type RowActionsProps = {
  /** The name of the row, used in the menu button's accessible name. */
  name: string;
  onOpen?: () => void;
  openLabel?: string;
  openDisabled?: boolean;
  /** Falsy entries are skipped, so that an action can be written as `condition && action`. */
  actions?: readonly (RowAction | false | null | undefined)[];
  /** Shows the open action as the menu's first entry instead of a button beside the menu. */
  openInMenu?: boolean;
};

/** The actions of a row, for its last cell. */
export function RowActions({
  name,
  onOpen,
  openLabel = 'Open',
  openDisabled = false,
  actions = [],
  openInMenu = true,
}: RowActionsProps) {
  const entries = actions.filter((action) => !!action);
  if (openInMenu && onOpen) entries.unshift({ label: openLabel, onClick: onOpen, disabled: openDisabled });
  const hasButton = !openInMenu && onOpen;
  if (!hasButton && entries.length === 0) return null;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the handlers only stop events from bubbling.
    <div onClick={stop} onKeyDown={stop} className="flex items-center justify-end gap-2">
      {hasButton && (
        <SecondaryButton size="sm" className="tap" onClick={onOpen} disabled={openDisabled}>
          {openLabel}
        </SecondaryButton>
      )}
      {entries.length > 0 && (
        <RowMenu label={`More actions for ${name}`}>
          {(close) =>
            entries.map(({ label, onClick, danger, disabled }) => (
              <RowMenuItem
                key={label}
                danger={danger}
                disabled={disabled}
                onClick={() => {
                  // The menu closes first, because the action may open a native dialog that blocks rendering.
                  flushSync(close);
                  onClick();
                }}
              >
                {label}
              </RowMenuItem>
            ))
          }
        </RowMenu>
      )}
    </div>
  );
}

/** Keeps a click on the actions from also opening the row. */
const stop = (event: SyntheticEvent) => event.stopPropagation();

export const ActionsColumnHeader = ({ className = '' }: { className?: string }) => (
  <th scope="col" aria-label="Actions" className={`w-8 ${className}`}>
    <span className="sr-only">Actions</span>
  </th>
);
