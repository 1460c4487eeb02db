/*
 * Shows the tasks screen with the props that HomeSection's hook supplies.
 */
import { TasksSection } from '../../../today/TasksSection';
import { useTaskProps } from '../HomeSection';

export const TasksTab = () => <TasksSection title="Tasks" {...useTaskProps()} />;
