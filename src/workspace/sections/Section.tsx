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

/** The delay before prefetching other sections: long enough for the first screen to load its data. */
const AHEAD_MS = 2000;

/** Renders the current section. Sections load on demand, and likely next ones are prefetched. */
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
