/*
 * Builds the home: the task list, the brief and the inbox suggestions. The task props come from a
 * hook shared with Money and carry a notice when sources are slow or have failed. The code of the
 * suggestions is loaded after the first lists, so a placeholder stands in for it until then and
 * offers a retry if loading fails.
 */
import { useEffect, useState } from 'react';
import { PendingInbox } from '../../intake/suggestions/InboxCard';
import { late } from '../../kit/late';
import type { TokenGetter } from '../../lib/requests/api';
import { UNREACHABLE } from '../../lib/requests/api-error';
import { HomeDashboard } from '../../today/HomeDashboard';
import type { TaskItem } from '../../today/tasks';
import { afterFirstLists } from '../lists/after-first-lists';
import { FailedLists, failureOf } from '../lists/FailedLists';
import { openNewDocument } from '../overlays/open-new-document';
import { displayName } from '../person';
import { go } from '../place/go';
import { openMoneyTab } from '../place/steps';
import type { Workspace } from '../state';
import { areTasksArriving, openTaskItem, TASK_LISTS, tasks } from '../tasks';
import { useHandle, useWorkspace } from '../workspace';

/** The inputs of the task list, on the home and in Money. */
export function useTaskProps() {
  const w = useHandle();
  // Two separate reasons make the list incomplete: a source that takes too long, or one that has
  // failed. When neither holds, failure below is false and nothing is drawn for it.
  const isIncomplete = useWorkspace((state) => state.isTaskSourceSlow || failureOf(state, TASK_LISTS) !== undefined);
  return {
    items: useWorkspace(tasks),
    loading: useWorkspace(areTasksArriving),
    failure: isIncomplete && <MissingTasks />,
    lastOpenId: useWorkspace((state) => state.fromRow),
    onOpen: (item: TaskItem) => openTaskItem(w, item),
  };
}

const InboxSection = late(async () => (await import('./InboxSection')).InboxSection);
/**
 * The action is imported at the press, so its code is not needed for drawing the home.
 */
const connectInbox = async (w: Workspace) => (await import('../actions/inbox')).connectInbox(w);

/** Holds the place of the suggestions, whose code and requests wait until the tasks are there. */
function LateInbox({ getToken }: { getToken: TokenGetter }) {
  const w = useHandle();
  // When the code was loaded earlier, the first render shows the section at once, with no
  // placeholder in between.
  const [code, setCode] = useState<'awaited' | 'here' | 'failed'>(InboxSection.isHere() ? 'here' : 'awaited');
  useEffect(() => {
    // The effect works in the awaited state alone. A fetch ends in here or failed, and a retry
    // sets awaited again, which changes the dependency and so runs the effect once more.
    if (code !== 'awaited') return;
    // What afterFirstLists returns becomes the cleanup of the effect, so it has to be returned and
    // not dropped.
    return afterFirstLists(w, async () => setCode((await InboxSection.fetch()) ? 'here' : 'failed'));
  }, [w, code]);
  if (code === 'here') return <InboxSection getToken={getToken} />;
  return <PendingInbox error={code === 'failed' ? UNREACHABLE : null} onRetry={() => setCode('awaited')} />;
}

export function HomeSection() {
  const w = useHandle();
  // Without a server there is no token getter, and then both the inbox section and the offer to
  // connect an inbox are left out.
  const getToken = useWorkspace(({ server }) => server?.getToken);
  return (
    <HomeDashboard
      {...useTaskProps()}
      firstName={useWorkspace((state) => displayName(state).split(' ')[0] ?? '')}
      onStartContract={() => openNewDocument(w)}
      onViewAllTasks={() => go(w, openMoneyTab('approvals'))}
      brief={useWorkspace((state) => state.inboxBrief)}
      inboxSection={getToken && <LateInbox getToken={getToken} />}
      onConnectInbox={getToken && (() => connectInbox(w))}
    />
  );
}

/** Says why the list of tasks is not complete. */
function MissingTasks() {
  // Slowness and failure can hold together, for instance when one list has failed and another
  // still hangs, so both messages may show at once.
  const isSlow = useWorkspace((state) => state.isTaskSourceSlow);
  return (
    <>
      <FailedLists lists={TASK_LISTS} title="Some tasks could not be loaded" className="m-4" />
      {isSlow && (
        <p role="status" className="m-4 rounded-md bg-press px-3 py-2 text-ink-2 text-sm">
          Some tasks are still loading…
        </p>
      )}
    </>
  );
}
