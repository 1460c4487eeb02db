import { Tabs } from '../kit/Tabs';

export type WorkTab = 'needs' | 'waiting';

type TaskTabsProps = {
  workTab: WorkTab;
  onTab: (tab: WorkTab) => void;
  /** A count is absent while it is not known. */
  focusCount?: number;
  waitingCount?: number;
  loading?: boolean;
};

/** Tabs for the tasks that need the person and those that wait on somebody else. */
export const TaskTabs = ({ workTab, onTab, focusCount, waitingCount, loading = false }: TaskTabsProps) => (
  <Tabs
    label="Tasks"
    active={workTab}
    onTab={onTab}
    tabs={[
      { id: 'needs', label: 'Needs you', count: loading ? '…' : focusCount },
      { id: 'waiting', label: 'Waiting on others', count: loading ? '…' : waitingCount },
    ]}
  />
);
