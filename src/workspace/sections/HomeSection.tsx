import { HomeDashboard } from '../../today/HomeDashboard';
import { FailedLists, failureOf } from '../lists/FailedLists';
import { isArriving } from '../lists/shown';
import { openNewDocument } from '../new-document/open';
import { displayName } from '../person';
import { go } from '../place/go';
import { openMoneyTab } from '../place/steps';
import type { ListName, State } from '../state';
import { openTaskItem, tasks } from '../tasks';
import { useHandle, useWorkspace } from '../workspace';

/** Where tasks come from. */
const SOURCES: ListName[] = ['approvals', 'invoices', 'bills', 'directory', 'statusReports'];
/** Shown one source at a time, the rows would move away under the pointer. Not everybody gets the reminders. */
const isChecking = (state: State) => isArriving(state, ...SOURCES) || state.lists.billReminders.state === 'loading';

export function HomeSection() {
  const w = useHandle();
  const isIncomplete = useWorkspace((state) => failureOf(state, SOURCES) !== undefined);
  return (
    <HomeDashboard
      items={useWorkspace(tasks)}
      loading={useWorkspace(isChecking)}
      failure={isIncomplete && <FailedLists lists={SOURCES} title="Some tasks could not be loaded" />}
      firstName={useWorkspace((state) => displayName(state).split(' ')[0] ?? '')}
      onStartContract={() => openNewDocument(w)}
      onViewAllTasks={() => go(w, openMoneyTab('approvals'))}
      onOpen={(item) => openTaskItem(w, item)}
    />
  );
}
