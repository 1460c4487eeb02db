/*
 * Draws the navigation of a wide window: a header with the logo and notifications, the
 * organization switcher where there is one, the groups of links, and the account at the bottom.
 * The person's shell picks the groups from `SIDEBAR`, and each link gets its state from
 * `useEntry`. Groups and items drop out on their own when they have nothing to show. `Frame`
 * decides whether the sidebar is there at all.
 */
import { HelpCircleIcon, PanelLeftCloseIcon } from '../../kit/icons';
import { PlovrinLogo } from '../../kit/PlovrinLogo';
import { BRAND_NAME, isLocalDev } from '../../lib/build-settings';
import { NotificationsBell } from '../notifications/NotificationsBell';
import { hasOrganizationSwitcher, navigationShell } from '../person';
import { useWorkspace } from '../workspace';
import { SidebarAccount } from './AccountMenu';
import { NavPreviewSwitch } from './NavPreviewSwitch';
import { type Entry, SIDEBAR, settings } from './navigation';
import { OrganizationSwitcher } from './OrganizationSwitcher';
import { PlaceLink } from './PlaceLink';
import { SidebarToggle } from './SidebarToggle';
import { helpLink } from './support';
import { useEntry } from './use-entry';

/**
 * Size and shape without colours, so that the help link and the entries line up; `QUIET` or the
 * lit colours are added to it.
 */
const ITEM = 'flex h-8 items-center gap-2.5 rounded-md px-2 text-sm transition-colors -outline-offset-2';
const QUIET = 'text-rail-ink-2 hover:bg-rail-hover hover:text-rail-ink';

/**
 * The exclamation marks make these colours win over the ones the button components bring along,
 * which are meant for a light background.
 */
const railButtonClass = 'size-7 text-rail-ink-2! hover:bg-rail-hover! hover:text-rail-ink!';

export function Sidebar() {
  const shell = useWorkspace(navigationShell);
  // Only the workspace shell gets the settings and help links at the bottom. The account below
  // them is there for everybody.
  const isMember = shell === 'workspace';
  // When this is false, the whole block is left out, padding included, so no gap remains above the
  // navigation.
  const hasSwitcher = useWorkspace(hasOrganizationSwitcher);
  return (
    <aside className="flex w-44 shrink-0 flex-col overflow-y-auto bg-rail text-rail-ink-2 scheme-dark max-md:hidden">
      <div className="flex h-12 shrink-0 items-center gap-0.5 pr-2 pl-3">
        <a
          href="/"
          title="Plovrin website"
          className="mr-auto flex items-center gap-2 font-semibold text-base text-white tracking-tight"
        >
          <PlovrinLogo size="sm" alt="" priority />
          {BRAND_NAME}
        </a>
        <SidebarToggle name="Hide sidebar" className={railButtonClass}>
          <PanelLeftCloseIcon size={15} />
        </SidebarToggle>
        <NotificationsBell
          align="start"
          iconSize={15}
          className={railButtonClass}
          badgeClass="-top-0.5 -right-0.5 h-3.5 min-w-3.5 text-[0.5625rem] ring-rail"
        />
      </div>
      {hasSwitcher && (
        <div className="px-2 pt-1 pb-2">
          <OrganizationSwitcher tone="dark" />
        </div>
      )}
      <nav aria-label="Sidebar" className="flex-1 px-2 pt-0.5">
        {SIDEBAR[shell].map(({ title, entries }) => (
          <Group key={title ?? ''} title={title} entries={entries} />
        ))}
      </nav>
      <div className="space-y-0.5 p-2">
        {isMember && (
          <>
            <SidebarItem entry={settings} />
            <a {...helpLink} className={`${ITEM} ${QUIET}`}>
              <HelpCircleIcon size={16} />
              Help and support
            </a>
          </>
        )}
        {isLocalDev && <NavPreviewSwitch />}
        <hr className="mx-2 my-2 border-rail-line" />
        <SidebarAccount />
      </div>
    </aside>
  );
}

/**
 * `title` is optional; a group without one starts directly with its links.
 */
function Group({ title, entries }: { title?: string; entries: Entry[] }) {
  // A group shows if at least one entry does, and an entry without `when` always counts. Without
  // this check, a title could stand above an empty list. The conditions are read in one selector
  // because `useEntry` is a hook and can't be called for each entry in a loop here.
  const isThere = useWorkspace((state) => entries.some(({ when }) => when?.(state) ?? true));
  if (!isThere) return null;
  return (
    <div className="space-y-0.5">
      {title && <p className="caps px-2 pt-4 pb-1 text-rail-ink-3">{title}</p>}
      {entries.map((entry) => (
        <SidebarItem key={String(entry.label)} entry={entry} />
      ))}
    </div>
  );
}

/**
 * Being a component for a single entry lets it call `useEntry` and lets `settings` be shown
 * outside the groups in the same way.
 */
function SidebarItem({ entry }: { entry: Entry }) {
  // `spoken` becomes the link's accessible name, and `label` is only what is drawn; a long label
  // is cut off so that the badge keeps its room.
  const { isThere, label, isLit, badge, spoken } = useEntry(entry);
  if (!isThere) return null;
  return (
    <PlaceLink
      to={entry.to}
      aria-current={isLit ? 'page' : undefined}
      aria-label={spoken}
      className={`${ITEM} ${isLit ? 'bg-rail-on font-medium text-white' : QUIET}`}
    >
      <entry.Icon size={16} />
      <span className="flex-1 truncate">{label}</span>
      {badge && (
        // The link's name spells out the count, so the short form, such as "@3", is drawn and is no part of its text.
        <span
          data-badge={badge}
          className="figures inline-flex h-4.5 min-w-4.5 items-center justify-center rounded-full bg-accent px-1.5 font-semibold text-[0.625rem] text-white before:content-[attr(data-badge)]"
        />
      )}
    </PlaceLink>
  );
}
