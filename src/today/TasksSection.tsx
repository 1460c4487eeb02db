import { type ReactNode, useState } from 'react';
import { LoadingState } from '../kit/states';
import { useReturnTo } from '../records/page/use-return-to';
import { TaskTable } from './TaskTable';
import { TaskTabs, type WorkTab } from './TaskTabs';
import { needsYouItems, type TaskItem, taskSummarySentence, waitingItems, waitingSentence } from './tasks';

type TasksSectionProps = {
  title: string;
  items: TaskItem[];
  loading?: boolean;
  /** Why tasks are missing: without them, nobody can say that there is nothing to do. */
  failure?: ReactNode;
  /** The task from which the person comes back. */
  lastOpenId?: string | null;
  onOpen: (item: TaskItem) => void;
  /** Beside the title. */
  action?: ReactNode;
  /** There no tab of the screen around it says the title, so phones show it too. */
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
  const shown = tab === 'needs' ? needing : waiting;
  const summary = tab === 'needs' ? taskSummarySentence(needing) : waitingSentence(waiting.length);
  const hint = onHome || tab === 'waiting' ? '' : ' Approvals, sends, and payments show up here.';
  return (
    // Clipped, not hidden: a hidden overflow would hold the table's head back from sticking to the screen.
    <section aria-label={title} className="overflow-clip rounded-lg border border-line bg-panel shadow-card">
      <div className={`flex items-baseline gap-3 px-4 pt-3.5 ${onHome ? '' : 'max-lg:hidden'}`}>
        <div className="min-w-0 flex-1">
          <h2 className="font-semibold text-base">{title}</h2>
          {(loading || shown.length > 0) && (
            <p className="mt-0.5 text-ink-2 text-xs max-sm:hidden">{loading ? 'Checking what needs you…' : summary}</p>
          )}
        </div>
        {action}
      </div>
      <TaskTabs
        workTab={tab}
        onTab={setTab}
        focusCount={needing.length}
        waitingCount={waiting.length}
        loading={loading}
      />
      <div ref={panel} role="tabpanel">
        {loading ? (
          <LoadingState label="Checking…" />
        ) : (
          <>
            {failure}
            {(shown.length > 0 || !failure) && <TaskTable items={shown} onOpen={onOpen} empty={summary + hint} />}
          </>
        )}
      </div>
    </section>
  );
}
