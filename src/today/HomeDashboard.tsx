/*
 * Lays out the home screen from its props, the clock and the screen width. The time from `useNow`
 * decides the greeting, the date and the icon, so a screen left open overnight moves on to the new
 * day. The items go whole to the task section, which splits them into tabs, while those that need
 * the person are also picked out here for the briefing. What a press leads to is left to the
 * parent's callbacks.
 */
import type { ReactNode } from 'react';
import type { InboxBrief } from '../intake/suggestions/suggestions';
import { LinkButton, PrimaryButton, SecondaryButton } from '../kit/Button';
import { IconTile } from '../kit/IconTile';
import { MoonIcon, PlusIcon, SunIcon } from '../kit/icons';
import { SectionTitle } from '../kit/SectionTitle';
import { useMatches } from '../lib/device/use-matches';
import { clockFormat } from '../lib/formats/dates';
import { useNow } from '../lib/formats/now';
import { DailyBriefing } from './briefing/DailyBriefing';
import { greetingText } from './greeting';
import { TasksSection } from './TasksSection';
import { needsYouItems, type TaskItem } from './tasks';

type HomeDashboardProps = {
  items: TaskItem[];
  loading?: boolean;
  /** The error to show when tasks could not be loaded. */
  failure?: ReactNode;
  firstName: string;
  onStartContract: () => void;
  onViewAllTasks: () => void;
  /** The task that was opened last, to return to on Back. */
  lastOpenId?: string | null;
  onOpen: (item: TaskItem) => void;
  inboxSection?: ReactNode;
  brief?: InboxBrief | null;
  /**
   * When this is absent, the briefing suppresses its offer to connect the inbox.
   */
  onConnectInbox?: () => void;
};

const longDay = clockFormat('en-US', { weekday: 'long', month: 'long', day: 'numeric' });

/** The home screen: a greeting, the date, the person's tasks and what their inbox suggests. */
export function HomeDashboard({
  items,
  loading = false,
  failure,
  firstName,
  onStartContract,
  onViewAllTasks,
  lastOpenId,
  onOpen,
  inboxSection,
  brief = null,
  onConnectInbox,
}: HomeDashboardProps) {
  const now = useNow();
  const hour = now.getHours();
  const greeting = greetingText(hour, firstName);
  // Hour 6 is the first with the sun and hour 18 the first with the moon. This picks only the icon
  // and its tone; the words come from `greetingText`.
  const isDay = hour >= 6 && hour < 18;
  // Has to agree with the `xl:` classes of the grid below, which start at 80rem by Tailwind's
  // default. Otherwise the order would flip at another width than the columns.
  const isWide = useMatches('(min-width: 80rem)');
  const needing = needsYouItems(items);
  // The keys let React move the two blocks when their order flips, rather than mount them anew, so
  // the chosen tab survives a resize. Without an inbox section the grid stays at one column.
  const inbox = inboxSection && <div key="inbox">{inboxSection}</div>;
  // The briefing's "See tasks" button scrolls to this `id`, so the two must change together.
  const tasks = (
    <div key="tasks" id="priority-tasks">
      <TasksSection
        onHome
        title="Priority tasks"
        items={items}
        loading={loading}
        failure={failure}
        lastOpenId={lastOpenId}
        onOpen={onOpen}
        action={
          <LinkButton onClick={onViewAllTasks} className="tap text-xs">
            View all tasks
          </LinkButton>
        }
      />
    </div>
  );
  // The title drops the greeting's last character, its full stop, while the briefing gets the
  // whole sentence.
  return (
    <div className="mx-auto w-full max-w-310">
      <div className="flex items-center gap-3">
        <span className="max-sm:hidden">
          <IconTile tone={isDay ? 'amber' : 'indigo'} size="lg">
            {isDay ? <SunIcon size={22} /> : <MoonIcon size={22} />}
          </IconTile>
        </span>
        <div className="min-w-0 flex-1">
          <SectionTitle
            title={greeting.slice(0, -1)}
            subtitle={loading ? 'Checking…' : longDay(now)}
            hideSubtitleOnMobile={false}
            action={
              <>
                {/* A disabled button gets no pointer events, so its wrapper carries the tooltip. */}
                <span title="Coming soon" className="max-sm:hidden">
                  <SecondaryButton disabled title="Coming soon">
                    Export
                  </SecondaryButton>
                </span>
                <PrimaryButton onClick={onStartContract}>
                  <PlusIcon size={14} />
                  New document
                </PrimaryButton>
              </>
            }
          />
        </div>
      </div>
      <DailyBriefing
        greeting={greeting}
        tasks={needing.length}
        taskTitles={needing.map(({ title }) => title)}
        brief={brief}
        replay={0}
        onConnectInbox={onConnectInbox}
      />
      <div
        className={`mt-5 grid grid-cols-1 items-start gap-5 ${inbox ? 'xl:grid-cols-[minmax(0,1.3fr)_minmax(22.5rem,1fr)]' : ''}`}
      >
        {/* The order changes in the markup, so that the keyboard follows the eye. */}
        {isWide ? [tasks, inbox] : [inbox, tasks]}
      </div>
    </div>
  );
}
