/*
 * Draws the phone's bottom navigation from the `BOTTOM_BAR` list for the person's shell. An entry
 * with `tiles` becomes a button that opens a sheet, any other a direct link. `BottomBar` alone
 * holds which sheet is open, and each item, sheet and tile asks `useEntry` for its label and
 * state. Following a link changes the workspace's place, and that in turn closes the sheet, so
 * tiles need no closing callback.
 */
import { useState } from 'react';
import { IconButton } from '../../kit/Button';
import { XIcon } from '../../kit/icons';
import { Overlay } from '../../kit/pop-ups/Overlay';
import { navigationShell } from '../person';
import type { Place } from '../place/place';
import { useWorkspace } from '../workspace';
import { Badge } from './Badge';
import { BOTTOM_BAR, type Entry, type SheetEntry } from './navigation';
import { PlaceLink } from './PlaceLink';
import { useEntry } from './use-entry';

/**
 * Shared by links and sheet buttons, so that both kinds of slot take equal widths and light up
 * alike.
 */
const itemClass = (isLit: boolean) =>
  `-outline-offset-2 flex flex-1 flex-col items-center gap-1 pt-2 pb-1.5 font-medium text-2xs ${isLit ? 'text-accent-ink' : 'text-ink-3'}`;

/** The phone's navigation. */
export function BottomBar() {
  const shell = useWorkspace(navigationShell);
  // Selected as a whole object, because its identity is what the sheet is checked against below.
  const place = useWorkspace((state) => state.place);
  // A sheet remembers the place where it was opened, so that any navigation closes it.
  const [sheet, setSheet] = useState<{ entry: SheetEntry; from: Place } | null>(null);
  // Compares by identity, so a new `place` object counts as navigation even if its fields are
  // equal. The sheet closes by no longer matching: `sheet` keeps its old value, which is simply
  // ignored until the next opening replaces it.
  const open = sheet?.from === place ? sheet.entry : null;
  return (
    <nav
      aria-label="Primary"
      className="flex shrink-0 border-line border-t bg-panel px-1 pb-[max(env(safe-area-inset-bottom),0.5rem)] md:hidden"
    >
      {BOTTOM_BAR[shell].map((entry) =>
        'tiles' in entry ? (
          <SheetItem key={String(entry.label)} entry={entry} onOpen={() => setSheet({ entry, from: place })} />
        ) : (
          <BarItem key={String(entry.label)} entry={entry} />
        ),
      )}
      {open && <Sheet entry={open} onClose={() => setSheet(null)} />}
    </nav>
  );
}

/**
 * A component of its own because `useEntry` is a hook: the number of entries differs between
 * shells, and hooks can't be called in a loop of changing length.
 */
function BarItem({ entry }: { entry: Entry }) {
  // `spoken` names the link for screen readers, since the drawn badge is hidden from them.
  const { isThere, label, isLit, badge, spoken } = useEntry(entry);
  if (!isThere) return null;
  return (
    <PlaceLink to={entry.to} aria-current={isLit ? 'page' : undefined} aria-label={spoken} className={itemClass(isLit)}>
      <span className="relative">
        <entry.Icon size={21} />
        <Badge text={badge} tone={entry.badgeTone} className="-top-2 left-4 h-4 min-w-4 text-[0.625rem] ring-panel" />
      </span>
      {label}
    </PlaceLink>
  );
}

/**
 * Doesn't ask `isThere`, so the slot keeps its position in the bar; each tile decides for itself
 * whether it shows.
 */
function SheetItem({ entry, onOpen }: { entry: SheetEntry; onOpen: () => void }) {
  const { label, isLit } = useEntry(entry);
  return (
    <button type="button" aria-haspopup="dialog" onClick={onOpen} className={itemClass(isLit)}>
      <entry.Icon size={21} />
      {label}
    </button>
  );
}

/** A bottom sheet with the entries that share one slot of the bar. */
function Sheet({ entry, onClose }: { entry: SheetEntry; onClose: () => void }) {
  // Names the dialog for screen readers and also heads it, so the two can't differ.
  const { label } = useEntry(entry);
  return (
    <Overlay onClose={onClose} className="z-drawer md:hidden">
      <div
        role="dialog"
        aria-modal="true"
        aria-label={label}
        tabIndex={-1}
        className="absolute inset-x-0 bottom-0 max-h-[85dvh] animate-sheet overflow-y-auto rounded-t-2xl bg-raised px-4 pt-2 pb-[max(env(safe-area-inset-bottom),2rem)] shadow-dialog outline-none"
      >
        <div className="mx-auto h-1 w-9 rounded-full bg-edge" />
        <div className="flex h-12 items-center justify-between">
          <h2 className="font-semibold text-lg">{label}</h2>
          <IconButton name="Close" onClick={onClose} className="size-9">
            <XIcon size={18} />
          </IconButton>
        </div>
        <div className="grid grid-cols-2 gap-2.5">
          {entry.tiles.map((tile) => (
            <Tile key={String(tile.label)} entry={tile} />
          ))}
        </div>
      </div>
    </Overlay>
  );
}

/**
 * Marks the current place inside the sheet as the bar does outside it. A tile that isn't there
 * renders nothing, and the grid closes the gap.
 */
function Tile({ entry }: { entry: Entry }) {
  const { isThere, label, isLit } = useEntry(entry);
  if (!isThere) return null;
  return (
    <PlaceLink
      to={entry.to}
      aria-current={isLit ? 'page' : undefined}
      className={`flex h-22 flex-col justify-between rounded-lg border p-3.5 text-left font-medium text-base ${isLit ? 'border-accent bg-accent-soft text-accent-ink' : 'border-line bg-panel'}`}
    >
      <entry.Icon size={20} />
      {label}
    </PlaceLink>
  );
}
