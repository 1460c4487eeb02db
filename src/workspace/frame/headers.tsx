import { IconButton } from '../../kit/Button';
import { MoonIcon, PanelLeftOpenIcon, SearchIcon, SunIcon } from '../../kit/icons';
import { toggleTheme } from '../device';
import { NotificationsBell } from '../notifications/NotificationsBell';
import { hasOrganizationSwitcher, organizationName } from '../person';
import { openSearch, searchLabel } from '../search/shortcut';
import { useHandle, useWorkspace } from '../workspace';
import { PhoneAccount } from './AccountMenu';
import { screenTitle } from './navigation';
import { OrganizationSwitcher } from './OrganizationSwitcher';
import { SidebarToggle } from './SidebarToggle';

export function WideHeader() {
  const w = useHandle();
  const organization = useWorkspace(organizationName);
  const title = useWorkspace(screenTitle);
  const { theme, sidebarHidden } = useWorkspace((state) => state.device);
  const isDark = theme === 'dark';
  const themeLabel = isDark ? 'Switch to light mode' : 'Switch to dark mode';
  return (
    <header className="flex h-12 shrink-0 items-center gap-3 border-line border-b px-6 max-md:hidden">
      {sidebarHidden && (
        <SidebarToggle name="Show sidebar" className="-ml-2 size-8">
          <PanelLeftOpenIcon size={16} />
        </SidebarToggle>
      )}
      <p className="flex min-w-0 flex-1 items-center gap-2 text-ink-3 text-sm">
        {organization && (
          <>
            <span className="truncate">{organization}</span>
            <span aria-hidden="true">›</span>
          </>
        )}
        <span className="shrink-0 font-medium text-ink">{title}</span>
      </p>
      <button
        type="button"
        title="Search"
        onClick={() => openSearch(w)}
        className="flex h-8 w-52 min-w-0 items-center gap-2 rounded-md border border-edge bg-panel px-2.5 text-left text-ink-3 text-sm transition-colors hover:border-field lg:w-80"
      >
        <SearchIcon size={15} className="shrink-0" />
        <span className="flex-1 truncate">{useWorkspace(searchLabel)}</span>
        <kbd className="rounded-xs border border-line bg-sunken px-1.5 font-sans text-2xs">⌘K</kbd>
      </button>
      <button
        type="button"
        title={themeLabel}
        aria-label={themeLabel}
        onClick={() => toggleTheme(w)}
        className="flex h-8 shrink-0 items-center gap-1.5 rounded-md px-2 text-ink-2 text-sm transition-colors hover:bg-press hover:text-ink"
      >
        {isDark ? <SunIcon size={15} /> : <MoonIcon size={15} />}
        {isDark ? 'Light Mode' : 'Dark Mode'}
      </button>
    </header>
  );
}

export function PhoneHeader() {
  const w = useHandle();
  const hasSwitcher = useWorkspace(hasOrganizationSwitcher);
  const title = useWorkspace(screenTitle);
  const isDark = useWorkspace(({ device }) => device.theme === 'dark');
  return (
    <header className="flex min-h-12 shrink-0 items-center gap-0.5 border-line border-b bg-panel pt-[env(safe-area-inset-top)] pr-2 pl-3 md:hidden">
      <div className="mr-auto min-w-0">
        {hasSwitcher ? <OrganizationSwitcher /> : <p className="truncate font-semibold text-base">{title}</p>}
      </div>
      <IconButton name="Search" onClick={() => openSearch(w)} className="size-9 text-ink-2">
        <SearchIcon size={18} />
      </IconButton>
      <IconButton
        name={isDark ? 'Switch to light mode' : 'Switch to dark mode'}
        onClick={() => toggleTheme(w)}
        className="size-9 text-ink-2"
      >
        {isDark ? <SunIcon size={18} /> : <MoonIcon size={18} />}
      </IconButton>
      <NotificationsBell
        align="end"
        iconSize={18}
        className="size-9 text-ink-2"
        badgeClass="top-0.5 right-0.5 h-4 min-w-4 text-[0.625rem] ring-panel"
      />
      <PhoneAccount />
    </header>
  );
}
