import { Suspense, useEffect } from 'react';
import { late } from '../../kit/late';
import { SectionTitle } from '../../kit/SectionTitle';
import { EmptyState, LoadingState } from '../../kit/states';
import { MentionMembersContext } from '../../records/comments/mention-members';
import { screenTitle } from '../frame/navigation';
import { mentionMembers } from '../lists/shown';
import { NotificationsInbox } from '../notifications/NotificationsInbox';
import { chatOn, peopleOpen } from '../person';
import { useWorkspace } from '../workspace';
import { HomeSection } from './HomeSection';
import { NotInThisVersion } from './NotInThisVersion';
import { SettingsArea } from './SettingsArea';

const CompaniesSection = late(async () => (await import('./CompaniesSection')).CompaniesSection);

/** Long enough for the first screen to have loaded what it shows. */
const AHEAD_MS = 2000;

/** The present section. Every other screen is fetched when it is opened, or ahead of that when it is a likely next one. */
export function Section() {
  const nav = useWorkspace(({ place }) => place.nav);
  useEffect(() => {
    const timer = setTimeout(CompaniesSection.fetch, AHEAD_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <MentionMembersContext value={useWorkspace(mentionMembers)}>
      <Suspense key={nav} fallback={<LoadingState label="Loading…" />}>
        <Screen />
      </Suspense>
    </MentionMembersContext>
  );
}

function Screen() {
  const nav = useWorkspace(({ place }) => place.nav);
  const isThere = useWorkspace((state) => nav !== 'chat' || chatOn(state));
  const title = useWorkspace(screenTitle);
  const isPeopleOpen = useWorkspace(peopleOpen);
  if (!isThere) return null;
  if (nav === 'home') return <HomeSection />;
  if (nav === 'notifications') return <NotificationsInbox />;
  if (nav === 'companies') return <CompaniesSection />;
  if (nav === 'settings') return <SettingsArea />;
  if (nav === 'people' && !isPeopleOpen) return <PeopleLocked />;
  return <NotInThisVersion name={title} />;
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
