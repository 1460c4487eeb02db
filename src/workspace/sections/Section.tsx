import { SectionTitle } from '../../kit/SectionTitle';
import { EmptyState } from '../../kit/states';
import { screenTitle } from '../frame/navigation';
import { markAllNotificationsRead, openNotification, shownNotifications, unreadCount } from '../notifications/feed';
import { NotificationsInbox } from '../notifications/NotificationsInbox';
import { chatOn, peopleOpen } from '../person';
import { useHandle, useWorkspace } from '../workspace';
import { HomeSection } from './HomeSection';
import { NotInThisVersion } from './NotInThisVersion';
import { SettingsArea } from './SettingsArea';

/** The screen of the present section. */
export function Section() {
  const nav = useWorkspace(({ place }) => place.nav);
  const isThere = useWorkspace((state) => nav !== 'chat' || chatOn(state));
  const title = useWorkspace(screenTitle);
  const isPeopleOpen = useWorkspace(peopleOpen);
  if (!isThere) return null;
  if (nav === 'home') return <HomeSection />;
  if (nav === 'notifications') return <Notifications />;
  if (nav === 'settings') return <SettingsArea />;
  if (nav === 'people' && !isPeopleOpen) return <PeopleLocked />;
  return <NotInThisVersion name={title} />;
}

function Notifications() {
  const w = useHandle();
  return (
    <NotificationsInbox
      notifications={useWorkspace(shownNotifications)}
      unreadCount={useWorkspace(unreadCount)}
      onOpen={(notice) => openNotification(w, notice)}
      onMarkAllRead={() => markAllNotificationsRead(w)}
    />
  );
}

const PeopleLocked = () => (
  <>
    <SectionTitle title="People" subtitle="Employees, onboarding, time off, and compliance." />
    <div className="mt-4">
      <EmptyState
        title="People is locked"
        detail="People is open for Larkmoor Test. Switch to that organization to use it."
      />
    </div>
  </>
);
