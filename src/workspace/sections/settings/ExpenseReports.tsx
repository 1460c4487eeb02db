import { ExpenseReportSettings } from '../../../settings/expense-policy/ExpenseReportSettings';
import { may } from '../../person';
import { useWorkspace } from '../../workspace';

export function ExpenseReports() {
  const getToken = useWorkspace(({ server }) => server?.getToken);
  const canManage = useWorkspace((state) => may(state, 'manage_settings'));
  return <ExpenseReportSettings canManage={canManage} getToken={getToken} />;
}
