import { HomeDashboard } from '../../today/HomeDashboard';
import { FailedLists, failureOf } from '../lists/FailedLists';
import { isArriving } from '../lists/shown';
import { displayName } from '../person';
import { go } from '../place/go';
import { openMoneyTab } from '../place/steps';
import type { ListName } from '../state';
import { openTaskItem, tasks } from '../tasks';
import { useHandle, useWorkspace } from '../workspace';

/** Where tasks come from. */
const SOURCES: ListName[] = ['approvals', 'invoices', 'bills', 'directory'];

export function HomeSection() {
  const w = useHandle();
  const isIncomplete = useWorkspace((state) => failureOf(state, SOURCES) !== undefined);
  return (
    <HomeDashboard
      items={useWorkspace(tasks)}
      loading={useWorkspace((state) => isArriving(state, 'invoices'))}
      failure={isIncomplete && <FailedLists lists={SOURCES} title="Some tasks could not be loaded" />}
      firstName={useWorkspace((state) => displayName(state).split(' ')[0] ?? '')}
      onViewAllTasks={() => go(w, openMoneyTab('approvals'))}
      onOpen={(item) => openTaskItem(w, item)}
    />
  );
}
