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
  /** Why tasks are missing. */
  failure?: ReactNode;
  firstName: string;
  onStartContract: () => void;
  onViewAllTasks: () => void;
  /** The task from which the person comes back. */
  lastOpenId?: string | null;
  onOpen: (item: TaskItem) => void;
};

const longDay = new Intl.DateTimeFormat('en-US', { weekday: 'long', month: 'long', day: 'numeric' });

/** The first screen: who is here, what day it is, and what needs them. */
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
                {/* A disabled button takes no pointer, so its reason shows from the box around it. */}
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
