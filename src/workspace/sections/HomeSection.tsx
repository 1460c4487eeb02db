import { HomeDashboard } from '../../today/HomeDashboard';
import type { TaskItem } from '../../today/tasks';
import { FailedLists, failureOf } from '../lists/FailedLists';
import { openNewDocument } from '../overlays/open-new-document';
import { displayName } from '../person';
import { go } from '../place/go';
import { openMoneyTab } from '../place/steps';
import { areTasksArriving, openTaskItem, TASK_LISTS, tasks } from '../tasks';
import { useHandle, useWorkspace } from '../workspace';

/** The inputs of the task list, on the home and in Money. */
export function useTaskProps() {
  const w = useHandle();
  const isIncomplete = useWorkspace((state) => state.isTaskSourceSlow || failureOf(state, TASK_LISTS) !== undefined);
  return {
    items: useWorkspace(tasks),
    loading: useWorkspace(areTasksArriving),
    failure: isIncomplete && <MissingTasks />,
    lastOpenId: useWorkspace((state) => state.fromRow),
    onOpen: (item: TaskItem) => openTaskItem(w, item),
  };
}

export function HomeSection() {
  const w = useHandle();
  return (
    <HomeDashboard
      {...useTaskProps()}
      firstName={useWorkspace((state) => displayName(state).split(' ')[0] ?? '')}
      onStartContract={() => openNewDocument(w)}
      onViewAllTasks={() => go(w, openMoneyTab('approvals'))}
    />
  );
}

/** Says why the list of tasks is not complete. */
function MissingTasks() {
  const isSlow = useWorkspace((state) => state.isTaskSourceSlow);
  return (
    <>
      <FailedLists lists={TASK_LISTS} title="Some tasks could not be loaded" />
      {isSlow && (
        <p role="status" className="m-2 rounded-md bg-press px-3 py-2 text-ink-2 text-sm">
          Some tasks are still loading…
        </p>
      )}
    </>
  );
}
