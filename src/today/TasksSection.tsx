import { type ReactNode, useState } from 'react';
import { LoadingState } from '../kit/states';
import { useReturnTo } from '../records/page/use-return-to';
import { TaskTable } from './TaskTable';
import { TaskTabs, type WorkTab } from './TaskTabs';
import {
  needsYouItems,
  type TaskItem,
  taskSummarySentence,
  waitingItems,
  waitingSentence,
  withinLimits,
} from './tasks';

type TasksSectionProps = {
  title: string;
  items: TaskItem[];
  loading?: boolean;
  /** The error to show when tasks could not be loaded. It replaces the empty state. */
  failure?: ReactNode;
  /** The task that was opened last, to return to on Back. */
  lastOpenId?: string | null;
  onOpen: (item: TaskItem) => void;
  /** Shown beside the title. */
  action?: ReactNode;
  /** The home draws the first rows only. No surrounding tab shows the title there, so phones show it too. */
  onHome?: boolean;
};

/** The tasks in their two tabs. */
export function TasksSection({
  title,
  items,
  loading = false,
  failure,
  lastOpenId = null,
  onOpen,
  action,
  onHome = false,
}: TasksSectionProps) {
  const needing = needsYouItems(items);
  const waiting = waitingItems(items);
  const [tab, setTab] = useState<WorkTab>(waiting.some(({ id }) => id === lastOpenId) ? 'waiting' : 'needs');
  const panel = useReturnTo(lastOpenId);
  const all = tab === 'needs' ? needing : waiting;
  const shown = onHome ? withinLimits(all) : all;
  const summary = tab === 'needs' ? taskSummarySentence(needing) : waitingSentence(waiting.length);
  // Beside a failure, an empty list or a count of zero would say that nothing waits.
  const isKnown = shown.length > 0 || !failure;
  const countOf = ({ length }: TaskItem[]) => (failure && length === 0 ? undefined : length);
  const hint = onHome || tab === 'waiting' ? '' : ' Approvals, sends, and payments show up here.';
  return (
    // `overflow-clip`, because `overflow-hidden` would stop the table's header from sticking.
    <section aria-label={title} className="@container overflow-clip rounded-lg border border-line bg-panel shadow-card">
      <div className={`flex items-baseline gap-3 px-4 pt-3.5 ${onHome ? '' : 'max-lg:hidden'}`}>
        <div className="min-w-0 flex-1">
          <h2 className="font-semibold text-base">{title}</h2>
          {(loading || isKnown) && (
            <p className="mt-0.5 text-ink-2 text-xs max-sm:hidden">{loading ? 'Checking what needs you…' : summary}</p>
          )}
        </div>
        {action}
      </div>
      <TaskTabs
        workTab={tab}
        onTab={setTab}
        focusCount={countOf(needing)}
        waitingCount={countOf(waiting)}
        loading={loading}
      />
      <div ref={panel} role="tabpanel">
        {loading ? (
          <LoadingState label="Checking…" />
        ) : (
          <>
            {failure}
            {isKnown && <TaskTable items={shown} onOpen={onOpen} empty={summary + hint} />}
          </>
        )}
      </div>
    </section>
  );
}
