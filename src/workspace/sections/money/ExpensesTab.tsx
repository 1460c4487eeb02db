/*
 * Draws the expenses tab from the workspace's place and turns what its screens report back into
 * moves of that place. Which report or step is open is kept nowhere else: the components read it
 * from the place and change it through `go` or `correct`. The list hook sits above all the
 * screens, so report, wizard and list share one set of reports. These are read again when the
 * approvals are, on the way back from a report, and when the wizard goes away.
 */
import { Suspense, useEffect, useEffectEvent } from 'react';
import { ExpenseReportList } from '../../../expenses/ExpenseReportList';
import type { ExpenseFilters } from '../../../expenses/use-expense-filters';
import { type ExpenseList, useExpenseList } from '../../../expenses/use-expense-list';
import { late } from '../../../kit/late';
import type { ShowNotice } from '../../../kit/pop-ups/Notice';
import { EmptyState, LoadingState } from '../../../kit/states';
import { useOnChange } from '../../../kit/use-on-change';
import { forgetTyped } from '../../../kit/use-typed';
import type { TokenGetter } from '../../../lib/requests/api';
import { useListPlace } from '../../../records/page/use-list-place';
import { mayCreateExpenses, maySeeExpenses, openExpenseWizard } from '../../actions/expenses';
import { reload } from '../../lists/loader';
import { showNotice } from '../../notice';
import { takeEntry } from '../../place/entry';
import { correct, go } from '../../place/go';
import type { ExpenseWizard } from '../../place/place';
import { openExpense } from '../../place/steps';
import { useHandle, useWorkspace } from '../../workspace';
import { NewExpenseButton } from './NewExpenseButton';

/**
 * Both screens are imported only when they are wanted, so each is drawn inside a `Suspense`.
 */
const Wizard = late(
  async () => (await import('../../../expenses/wizard/NewExpenseReportWizard')).NewExpenseReportWizard,
);
const Detail = late(async () => (await import('../../../expenses/detail/ExpenseReportDetail')).ExpenseReportDetail);

/** The open expense report, the review of receipts, or the list. The wizard's first step is a dialog over the list. */
export function ExpensesTab({ expenseFilters }: { expenseFilters: ExpenseFilters }) {
  const w = useHandle();
  const getToken = useWorkspace(({ server }) => server?.getToken ?? null);
  const maySee = useWorkspace(maySeeExpenses);
  const mayCreate = useWorkspace(mayCreateExpenses);
  const wizard = useWorkspace(({ place }) => place.expenseWizard);
  const reportId = useWorkspace(({ place }) => place.selectedExpenseId);
  const accessUser = useWorkspace(({ data }) => data.user);
  const teamMembers = useWorkspace(({ data }) => data.teamMembers);
  // Null means that the list is showing, which includes the wizard's first step. A selected report
  // goes before the review: id 12 gives "12" even if a wizard is in review.
  const openId = reportId?.toString() ?? (wizard?.isInReview ? 'review' : null);
  const holder = useListPlace(openId);
  const onToast: ShowNotice = (message, tone) => showNotice(w, message, tone);
  const list = useExpenseList(maySee ? getToken : null, onToast, (id) => {
    // The place is read when the callback runs, not when the tab was drawn. If the user has opened
    // another report meanwhile, that one stays open.
    if (w.getState().place.selectedExpenseId === id) correct(w, { selectedExpenseId: null });
    forgetTyped(`report ${id}`);
    reload(w, 'approvals');
  });
  // A notice about a report, and a break of the live line, have the approvals read again.
  const reloadToken = useWorkspace(({ lists }) => lists.approvals.asked);
  // An open report reads itself again. The list behind it waits for the way back.
  const listVersion = openId === null ? reloadToken : null;
  // With the token at 3, the version goes from 3 to null when a report opens, which is passed
  // over, and from null to 3 on return, which reloads the list. If the token changes while the
  // list is showing, it reloads too.
  useOnChange(listVersion, () => {
    if (listVersion !== null) list.reports.reload();
  });

  const isAsked = useWorkspace(({ entry }) => entry.startNewExpense);
  // The entry is taken before the rights are checked, so a request to start an expense is used up
  // even when the user may not create one. Taking it also keeps a second run of the effect from
  // opening another wizard.
  useEffect(() => {
    if (isAsked && takeEntry(w, 'startNewExpense') && mayCreateExpenses(w.getState())) correct(w, openExpenseWizard());
  }, [w, isAsked]);

  const loading = <LoadingState label="Loading…" />;
  function screen() {
    // Comes before the check of `maySee`, so a selected report is drawn even for someone to whom
    // the list is closed. The key mounts the detail anew for another report, so nothing typed or
    // loaded for the last one is carried over.
    if (reportId && getToken) {
      return (
        <Suspense fallback={loading}>
          <Detail
            key={reportId}
            reportId={reportId}
            reloadToken={reloadToken}
            getToken={getToken}
            accessUser={accessUser}
            teamMembers={teamMembers}
            onToast={onToast}
            deleting={list.deletingId === reportId}
            onDelete={list.deleteExpenseReport}
            onApprovalsChanged={() => reload(w, 'approvals')}
            onContinueReview={
              mayCreate ? () => go(w, openExpenseWizard({ resumeReportId: reportId, isInReview: true })) : undefined
            }
            onBack={() => go(w, { selectedExpenseId: null })}
          />
        </Suspense>
      );
    }
    // The review itself is drawn below, by the wizard; returning null keeps the list from showing
    // with it.
    if (wizard?.isInReview) return null;
    if (!maySee) {
      return (
        <EmptyState
          title="Expenses aren't available to your role"
          detail="Ask an administrator for the View bills permission to see them."
        />
      );
    }
    return (
      <ExpenseReportList
        list={list}
        accessUser={accessUser}
        teamMembers={teamMembers}
        onToast={onToast}
        filters={expenseFilters}
        getToken={mayCreate ? getToken : null}
        newButton={mayCreate && <NewExpenseButton />}
        onSelect={(id) => go(w, openExpense(id))}
      />
    );
  }
  // The wizard keeps its spot and key when it passes from first step to review, so it stays
  // mounted with its files. A new `opening` starts it afresh. In the first step the fallback is
  // false, as the list is already there to look at.
  return (
    <div ref={holder} className="flex flex-1 flex-col">
      {screen()}
      {wizard && getToken && (
        <Suspense fallback={wizard.isInReview && loading}>
          <ConnectedWizard key={wizard.opening} wizard={wizard} getToken={getToken} list={list} />
        </Suspense>
      )}
    </div>
  );
}

type ConnectedWizardProps = { wizard: ExpenseWizard; getToken: TokenGetter; list: ExpenseList };

function ConnectedWizard({ wizard: { resumeReportId, seedFiles }, getToken, list }: ConnectedWizardProps) {
  const w = useHandle();
  const change = (changes: Partial<ExpenseWizard>) => {
    // Starts from the wizard as it is now, so changes made one after the other add up. If it has
    // been closed meanwhile, a late callback does nothing and can't open it again.
    const { expenseWizard } = w.getState().place;
    if (expenseWizard) correct(w, { expenseWizard: { ...expenseWizard, ...changes } });
  };
  // Back and the menu leave it too, and save the review first.
  const onGone = useEffectEvent(() => list.reports.reload());
  // The empty list makes the cleanup run when the wizard goes away, not at each drawing, while the
  // effect event still reaches the latest `list`.
  useEffect(() => () => onGone(), []);
  // Closes the wizard and selects the report in one move, so no list flashes up between.
  // Cancelling a resumed report 12 leads back to 12; a new one has no id to resume and leads to
  // the list.
  const leaveFor = (selectedExpenseId: number | null, notice?: string) => {
    go(w, { expenseWizard: null, selectedExpenseId });
    if (notice) showNotice(w, notice);
  };
  return (
    <Wizard
      resumeReportId={resumeReportId}
      seedFiles={seedFiles}
      getToken={getToken}
      accessUser={useWorkspace(({ data }) => data.user)}
      teamMembers={useWorkspace(({ data }) => data.teamMembers)}
      onSeedFilesConsumed={() => change({ seedFiles: undefined })}
      onEnterReview={() => change({ isInReview: true })}
      onCancel={() => leaveFor(resumeReportId ?? null)}
      onSavedForLater={(id) => leaveFor(id, 'Saved for later')}
      onDone={(id) => leaveFor(id, 'Expense report ready')}
    />
  );
}
