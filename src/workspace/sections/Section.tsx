import { type ComponentType, Suspense, useEffect } from 'react';
import { LinkButton } from '../../kit/Button';
import { late } from '../../kit/late';
import { SectionTitle } from '../../kit/SectionTitle';
import { EmptyState, LoadingState } from '../../kit/states';
import { MentionMembersContext } from '../../records/comments/mention-members';
import { afterFirstLists } from '../lists/after-first-lists';
import { mentionMembers, missingRecord, type OpenRecord } from '../lists/shown';
import { chatOn, peopleOpen } from '../person';
import { go } from '../place/go';
import type { Nav } from '../place/place';
import { useHandle, useWorkspace } from '../workspace';
import { HomeSection } from './HomeSection';

const Companies = late(async () => (await import('./CompaniesSection')).CompaniesSection);
const Money = late(async () => (await import('./money/MoneySection')).MoneySection);

/** The screen of each section. Only Today belongs to the first load. */
const SCREENS: Record<Nav, ComponentType> = {
  home: HomeSection,
  notifications: late(async () => (await import('../notifications/NotificationsInbox')).NotificationsInbox),
  documents: late(async () => (await import('./DocumentsSection')).DocumentsSection),
  orders: late(async () => (await import('./ProjectsSection')).ProjectsSection),
  chat: late(async () => (await import('./ChatSection')).ChatSection),
  people: late(async () => (await import('./PeopleSection')).PeopleSection),
  companies: Companies,
  money: Money,
  settings: late(async () => (await import('./settings/SettingsArea')).SettingsArea),
};

/** Fetches the screens that people are likely to open next. */
const fetchAhead = () => void Promise.all([Money.fetch(), Companies.fetch()]);

/** Renders the current section. Sections load on demand, and likely next ones are prefetched. */
export function Section() {
  const w = useHandle();
  const nav = useWorkspace(({ place }) => place.nav);
  useEffect(() => afterFirstLists(w, fetchAhead), [w]);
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
  // When the chat's availability could not be read, its screen tells the failure and can try again.
  const isThere = useWorkspace((state) => nav !== 'chat' || chatOn(state) || state.chat.hasFailed);
  const isPeopleOpen = useWorkspace(peopleOpen);
  const missing = useWorkspace(missingRecord);
  if (missing) return <MissingRecord name={missing.name} field={missing.field} />;
  if (!isThere) return null;
  if (nav === 'people' && !isPeopleOpen) return <PeopleLocked />;
  const Shown = SCREENS[nav];
  return <Shown />;
}

/** Shown for a link to a record that was deleted, or that this person or this organization does not have. */
function MissingRecord({ name, field }: Pick<OpenRecord, 'name' | 'field'>) {
  const w = useHandle();
  return (
    <div className="grid gap-4">
      <EmptyState title={`That ${name} isn't available in this organization, or you don't have access.`} />
      <LinkButton className="tap justify-self-center" onClick={() => go(w, { [field]: null })}>
        Back to the list
      </LinkButton>
    </div>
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
