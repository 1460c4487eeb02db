import { confirmDelete } from '../kit/pop-ups/ask';
import type { ShowNotice } from '../kit/pop-ups/Notice';
import { useLoad } from '../kit/use-load';
import { useSaving } from '../kit/use-saving';
import type { TokenGetter } from '../lib/requests/api';
import { describeApiError } from '../lib/requests/api-error';
import { checkExpenseReport, listExpenseReports, removeExpenseReport } from './expense-api';
import type { ExpenseReport } from './expense-report';

/** The reports and the deleting, held above the list so that they survive opening a report. */
export function useExpenseList(getToken: TokenGetter | null, onToast: ShowNotice, onDeleted: (id: number) => void) {
  const reports = useLoad(getToken && (() => listExpenseReports(getToken)), [getToken], {
    onFailed: (why) => onToast(`Could not load expense reports: ${why}`, 'error'),
  });
  const deleting = useSaving<number>();

  /** `show` gets the report as it is now, if it has changed since the person saw it. */
  async function deleteExpenseReport(report: ExpenseReport, show?: (now: ExpenseReport) => void) {
    const { id, number } = report;
    if (!getToken || deleting.busy) return;
    if (!(await confirmDelete(`expense report ${number}`))) return;
    async function remove(token: TokenGetter) {
      await checkExpenseReport(report, token, (now) => {
        reports.put((rows = []) => rows.map((row) => (row.id === id ? now : row)));
        show?.(now);
      });
      await removeExpenseReport(id, token);
      onDeleted(id);
      reports.put((rows = []) => rows.filter((row) => row.id !== id));
      reports.reload();
      onToast(`Expense report ${number} deleted`);
    }
    const tellFailure = (failure: unknown) => onToast(describeApiError(failure), 'error');
    await deleting.save(() => remove(getToken).catch(tellFailure), id);
  }

  return { reports, deletingId: deleting.busyWith, deleteExpenseReport };
}
export type ExpenseList = ReturnType<typeof useExpenseList>;
