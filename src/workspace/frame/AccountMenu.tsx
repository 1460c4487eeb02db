/*
 * Draws the account button for the sidebar and for the phone's header, both on top of one shared
 * menu. `AccountMenu` owns the open state, the person's details and the sign-out entry, while each
 * variant supplies its button and its own entries. Those entries come from a function that
 * receives `close`, because only the shared menu can close itself. Signing out passes through
 * `turnPage`, which gives unsaved work a say first.
 */
import { type ReactNode, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { HelpCircleIcon, MoonIcon, MoreHorizontalIcon, SunIcon } from '../../kit/icons';
import { AnchoredMenu } from '../../kit/pop-ups/AnchoredMenu';
import { RowMenuItem } from '../../kit/pop-ups/RowMenu';
import { isMobileBuild } from '../../lib/build-settings';
import { turnPage } from '../../lib/leaving';
import { ADMIN } from '../../site-frame/admin-addresses';
import { toggleTheme } from '../device';
import { displayName, initials } from '../person';
import { useHandle, useWorkspace } from '../workspace';
import { helpLink } from './support';

/**
 * For entries that are links instead of buttons; they are taller below the `md` breakpoint, where
 * they are tapped.
 */
const MENU_LINK =
  '-outline-offset-2 flex h-10 items-center gap-2 rounded-md px-2 text-ink text-sm hover:bg-hover md:h-8';

function ConsoleLink({ onClick }: { onClick: () => void }) {
  // Comparing with `true` also covers a missing `server`: the link stays out until the record is
  // there.
  const isOperator = useWorkspace(({ server }) => server?.me.platform_admin === true);
  if (!isOperator || isMobileBuild) return null;
  return (
    <a href={ADMIN.home} onClick={onClick} role="menuitem" className={MENU_LINK}>
      Platform admin
    </a>
  );
}

function Avatar({ className }: { className: string }) {
  const letters = useWorkspace(initials);
  const photo = useWorkspace(({ user }) => user?.photoURL);
  // Remembers which address failed, not just that one did. If "/a.png" fails and the person's
  // photo then becomes "/b.png", the two differ and the new photo is tried; a plain flag would
  // keep showing the initials.
  const [failedPhoto, setFailedPhoto] = useState<string>();
  const shape = `size-6 shrink-0 rounded-full ${className}`;
  return photo && photo !== failedPhoto ? (
    <img
      src={photo}
      alt=""
      referrerPolicy="no-referrer"
      onError={() => setFailedPhoto(photo)}
      className={`${shape} object-cover`}
    />
  ) : (
    <span
      aria-hidden="true"
      className={`inline-flex items-center justify-center font-semibold text-[0.625rem] ${shape}`}
    >
      {letters}
    </span>
  );
}

export function SidebarAccount() {
  const w = useHandle();
  const name = useWorkspace(displayName);
  const role = useWorkspace(({ server }) => server?.me.user.role);
  // Selects a boolean, so the icon and text can name the theme that a click leads to: a dark
  // screen offers Light Mode.
  const isDark = useWorkspace(({ device }) => device.theme === 'dark');
  return (
    <AccountMenu
      className="flex h-9 w-full items-center gap-2 rounded-md px-2 text-left text-rail-ink text-sm -outline-offset-2 hover:bg-rail-hover"
      button={
        <>
          <Avatar className="bg-rail-on text-rail-ink" />
          <span className="min-w-0 flex-1 truncate">{name}</span>
          <MoreHorizontalIcon size={15} className="shrink-0 text-rail-ink-3" />
        </>
      }
      about={role && <p className="truncate text-ink-3 text-xs">{role}</p>}
      whenSignedOut={<p className="px-2 py-1.5 text-ink-3 text-xs">Sign-in is not configured</p>}
    >
      {(close) => (
        <>
          <RowMenuItem onClick={() => toggleTheme(w)}>
            <span className="flex items-center gap-2">
              {isDark ? <SunIcon size={15} /> : <MoonIcon size={15} />}
              {isDark ? 'Light Mode' : 'Dark Mode'}
            </span>
          </RowMenuItem>
          <ConsoleLink onClick={close} />
        </>
      )}
    </AccountMenu>
  );
}

/** The account menu in the phone's header. */
export const PhoneAccount = () => (
  <AccountMenu
    title="Account"
    className="tap ml-1 rounded-full"
    button={
      <>
        <Avatar className="size-7! bg-press text-ink-2" />
        <span className="sr-only">Account</span>
      </>
    }
  >
    {(close) => (
      <>
        <ConsoleLink onClick={close} />
        <a
          href={helpLink.href}
          onClick={(event) => {
            // This handler stands in for the one in `helpLink`, so it has to call that one itself
            // and hand it the event after closing the menu.
            close();
            helpLink.onClick(event);
          }}
          role="menuitem"
          className={MENU_LINK}
        >
          <HelpCircleIcon size={15} />
          Help &amp; support
        </a>
      </>
    )}
  </AccountMenu>
);

type AccountMenuProps = {
  title?: string;
  className: string;
  button: ReactNode;
  /** Shown below the e-mail address. */
  about?: ReactNode;
  /**
   * Takes the place of the sign-out entry when there is no user. The phone's variant leaves it out
   * and then shows nothing there.
   */
  whenSignedOut?: ReactNode;
  /**
   * Called only while the menu is open. An entry that leads elsewhere should call the function it
   * gets, or the menu stays over the page.
   */
  children: (close: () => void) => ReactNode;
};

function AccountMenu({ title, className, button, about, whenSignedOut, children }: AccountMenuProps) {
  const { signOut } = useAuth();
  // The pressed button serves as both the open flag and the anchor for the menu's position; null
  // means closed. Keeping the two in one value rules out an open menu without an anchor.
  const [trigger, setTrigger] = useState<HTMLElement | null>(null);
  const name = useWorkspace(displayName);
  const user = useWorkspace((state) => state.user);
  return (
    <>
      <button
        type="button"
        title={title}
        aria-haspopup="menu"
        aria-expanded={trigger !== null}
        onClick={({ currentTarget }) => setTrigger(trigger ? null : currentTarget)}
        className={className}
      >
        {button}
      </button>
      {trigger && (
        <AnchoredMenu
          role="menu"
          aria-label="Account"
          trigger={trigger}
          onClose={() => setTrigger(null)}
          minWidth={220}
          estimatedHeight={240}
          align="end"
          className="p-1"
        >
          <div className="border-line border-b px-2 pt-1 pb-2 [overflow-wrap:anywhere]">
            <p className="font-medium">{name}</p>
            {user?.email && <p className="text-ink-2 text-xs">{user.email}</p>}
            {about}
          </div>
          <div className="pt-1">
            {children(() => setTrigger(null))}
            {user ? (
              <RowMenuItem
                onClick={() => {
                  // The menu goes first, so it is closed even if the person decides to stay.
                  // `signOut` sits in a callback because it may run only once `turnPage` lets the
                  // person leave.
                  setTrigger(null);
                  turnPage(() => void signOut());
                }}
              >
                Sign out
              </RowMenuItem>
            ) : (
              whenSignedOut
            )}
          </div>
        </AnchoredMenu>
      )}
    </>
  );
}
