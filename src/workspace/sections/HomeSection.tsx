import { HomeDashboard } from '../../today/HomeDashboard';
import { isArriving } from '../lists/shown';
import { displayName } from '../person';
import { go } from '../place/go';
import { openMoneyTab } from '../place/steps';
import { openTaskItem, tasks } from '../tasks';
import { useHandle, useWorkspace } from '../workspace';

export function HomeSection() {
  const w = useHandle();
  return (
    <HomeDashboard
      items={useWorkspace(tasks)}
      loading={useWorkspace((state) => isArriving(state, 'invoices'))}
      firstName={useWorkspace((state) => displayName(state).split(' ')[0] ?? '')}
      onViewAllTasks={() => go(w, openMoneyTab('approvals'))}
      onOpen={(item) => openTaskItem(w, item)}
    />
  );
}
