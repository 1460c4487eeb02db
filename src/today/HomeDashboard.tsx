import type { ReactNode } from 'react';
import { LinkButton, PrimaryButton, SecondaryButton } from '../kit/Button';
import { IconTile } from '../kit/IconTile';
import { MoonIcon, PlusIcon, SunIcon } from '../kit/icons';
import { SectionTitle } from '../kit/SectionTitle';
import { useNow } from '../lib/formats/now';
import { greetingText } from './greeting';
import { TasksSection } from './TasksSection';
import type { TaskItem } from './tasks';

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
};

const longDay = new Intl.DateTimeFormat('en-US', { weekday: 'long', month: 'long', day: 'numeric' });

/** The home screen: a greeting, the date and the person's tasks. */
export function HomeDashboard({
  items,
  loading = false,
  failure,
  firstName,
  onStartContract,
  onViewAllTasks,
  lastOpenId,
  onOpen,
}: HomeDashboardProps) {
  const now = useNow();
  const hour = now.getHours();
  const isDay = hour >= 6 && hour < 18;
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
            title={greetingText(hour, firstName)}
            subtitle={loading ? 'Checking…' : longDay.format(now)}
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
      <div className="mt-5">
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
    </div>
  );
}
