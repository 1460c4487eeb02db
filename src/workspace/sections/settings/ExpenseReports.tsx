/*
 * Hands the expense policy settings their token and the right to change them; the policy isn't
 * taken from the store here.
 */
import { ExpenseReportSettings } from '../../../settings/expense-policy/ExpenseReportSettings';
import { personMay } from '../../person';
import { useWorkspace } from '../../workspace';

export function ExpenseReports() {
  const getToken = useWorkspace(({ server }) => server?.getToken);
  const canManage = useWorkspace((state) => personMay(state, 'manage_settings'));
  return <ExpenseReportSettings canManage={canManage} getToken={getToken} />;
}
