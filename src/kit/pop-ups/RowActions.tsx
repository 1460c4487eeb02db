import type { SyntheticEvent } from 'react';
import { flushSync } from 'react-dom';
import { SecondaryButton } from '../Button';
import { RowMenu, RowMenuItem } from './RowMenu';

export type RowAction = { label: string; onClick: () => void; danger?: boolean; disabled?: boolean };

type RowActionsProps = {
  /** The name of the row. */
  name: string;
  onOpen?: () => void;
  openLabel?: string;
  openDisabled?: boolean;
  /** What is false or absent is left out, so that an entry can stand behind a condition. */
  actions?: readonly (RowAction | false | null | undefined)[];
  /** Opening is the menu's first entry, not a button beside it. */
  openInMenu?: boolean;
};

/** What can be done with a row, for its last cell. */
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
    // biome-ignore lint/a11y/noStaticElementInteractions: it passes nothing on and is itself no control.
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
                  // The action may open the browser's own dialog, which would freeze the menu on the screen.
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

/** A row that opens on a press must not open behind its menu. */
const stop = (event: SyntheticEvent) => event.stopPropagation();

/** The head above the cells with `RowActions`. */
export const ActionsColumnHeader = ({ className = '' }: { className?: string }) => (
  <th scope="col" aria-label="Actions" className={`w-8 ${className}`}>
    <span className="sr-only">Actions</span>
  </th>
);
