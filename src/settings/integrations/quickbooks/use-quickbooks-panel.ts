/*
 * Holds the state behind the QuickBooks settings and turns each user action into one piece of
 * work. An action goes through `start`, which clears the old notice and passes a promise to
 * `runWork`; its ending comes back through the `useWorkUnderWay` callback, which sets the notice
 * and the list of accounts to mark. Failures therefore have to become endings before they reach
 * `runWork`. A bill import can stop to ask for marks, and saving those marks then runs the import
 * again.
 */
import { useState } from 'react';
import {
  billImportNeedsAccounts,
  getQuickBooksStatus,
  importQuickBooksBills,
  importQuickBooksCustomers,
  importQuickBooksInvoices,
  importQuickBooksVendors,
  listQuickBooksAccounts,
  patchQuickBooksPreferences,
  type QuickBooksAccountToClassify,
  type QuickBooksPreferences,
  type QuickBooksStatus,
  syncQuickBooksBills,
  syncQuickBooksCustomers,
  syncQuickBooksInvoices,
  syncQuickBooksVendors,
} from '../../../connections/quickbooks-api';
import type { TokenGetter } from '../../../lib/requests/api';
import { saveOver } from '../../../lib/requests/same-record';
import { failed, type Outcome, ok, problem } from '../outcome';
import type { Integrations } from '../use-integrations';
import {
  type AccountKinds,
  accountKindsChange,
  accountsOf,
  importOutcome,
  type Noun,
  syncOutcome,
} from './transfer-results';
import { type Ending, runWork, type Transfer, useWorkUnderWay, type Work } from './work-under-way';

/**
 * Both tables are keyed by `Noun`, which says "supplier" where the QuickBooks requests say
 * "vendor".
 */
const SYNCS = {
  customer: syncQuickBooksCustomers,
  invoice: syncQuickBooksInvoices,
  supplier: syncQuickBooksVendors,
  bill: syncQuickBooksBills,
};
const IMPORTS = {
  customer: importQuickBooksCustomers,
  invoice: importQuickBooksInvoices,
  supplier: importQuickBooksVendors,
  bill: importQuickBooksBills,
};
const NOT_SAVED = 'Could not save QuickBooks settings';

/** For a promise's `catch`. */
const endsWith =
  (attempt: string) =>
  (failure: unknown): Ending => ({ notice: failed(attempt)(failure) });

/** Runs the switches, syncs and imports of a connected QuickBooks, one at a time. */
export function useQuickBooksPanel(screen: Integrations, status: QuickBooksStatus, getToken: TokenGetter) {
  const { quickBooks } = screen;
  const stored = status.preferences;
  // An empty list means that the mapper has nothing to show. It is filled by an import that needs
  // marks or by `listMarked`.
  const [accountsToClassify, setAccountsToClassify] = useState<QuickBooksAccountToClassify[]>([]);
  const [billNotice, setBillNotice] = useState<Outcome>();
  // Called without a notice, it clears the previous one. Work on bills keeps its notice a second
  // time in `billNotice`.
  const setNoticeOf = ({ noun }: Work, notice?: Outcome) => {
    screen.setNotice(notice);
    if (noun === 'bill') setBillNotice(notice);
  };
  // This also runs for work that an earlier panel started with the same token getter, so it relies
  // on what `ended` carries and not on who began it.
  const work = useWorkUnderWay(getToken, (ended) => {
    const { notice, accounts } = ended.ending;
    setNoticeOf(ended.work, notice);
    // An ending without `accounts` leaves the list alone, while an empty array is truthy and so
    // empties it.
    if (accounts) setAccountsToClassify(accounts);
    // A refusal can mean that a colleague has disconnected QuickBooks.
    if (notice?.tone === 'error') quickBooks.reload();
  });

  // `action` must not reject, because nothing awaits the promise here; each caller adds its own
  // `catch`. The last argument is used when no panel is left to show the ending.
  function start(started: Work, action: () => Promise<Ending>) {
    setNoticeOf(started);
    void runWork(getToken, started, action, ({ tone, text }) =>
      screen.showNotice(text, tone === 'ok' ? 'success' : 'error'),
    );
  }

  async function sync(noun: Noun): Promise<Ending> {
    // Bills need a default account, so without one the sync ends before any request is sent.
    if (noun === 'bill' && !stored.default_vendor_bill_account_id) {
      return { notice: problem('Pick a default QuickBooks account below, then try Sync bills again.') };
    }
    return { notice: syncOutcome(noun, await SYNCS[noun](getToken)) };
  }

  // `isRetry` changes only the wording when marks are still lacking after a save.
  async function bringIn(noun: Noun, isRetry = false): Promise<Ending> {
    // An import that failed, or whose answer was lost, may have added records too.
    const answer = await IMPORTS[noun](getToken).finally(screen.onImported);
    if (!billImportNeedsAccounts(answer)) {
      const notice = importOutcome(noun, answer);
      return noun === 'bill' ? { notice, accounts: [] } : { notice };
    }
    const notice = problem(
      isRetry
        ? 'Some QuickBooks accounts still have no type. Choose one for each, then save.'
        : 'Choose what bills coded to these QuickBooks accounts become in Plovrin, then save to import.',
    );
    // The returned accounts open the list. A finished bill import returns an empty one instead,
    // which closes it.
    return { notice, accounts: answer.accounts ?? [] };
  }

  /** Lays the marks over those that are stored now: a colleague may have marked others meanwhile. */
  async function storeMarks(marks: AccountKinds) {
    // These are the marks as the person sees them, for `saveOver` to compare. What is sent is
    // worked out in `send` from the preferences given there, so that the default account fits them
    // too.
    const bill_account_kinds = { ...stored.bill_account_kinds, ...marks };
    const saved = await saveOver({
      shown: status,
      typed: { ...status, preferences: { ...stored, bill_account_kinds } },
      parts: { preferences: { bill_account_kinds: 'fields' } },
      read: () => getQuickBooksStatus(getToken),
      send: ({ preferences }) => patchQuickBooksPreferences(accountKindsChange(preferences, marks), getToken),
      show: (_, now) => quickBooks.put(now),
      what: 'these categories',
    });
    quickBooks.put(saved);
    setAccountsToClassify([]);
  }

  const kinds = stored.bill_account_kinds ?? {};
  /** Categories without a mark come from an import that waits for it. All others are only corrected. */
  const isImportWaiting = accountsToClassify.some(({ quickbooks_account_id: id }) => !kinds[id]);
  // `isImportWaiting` is the value from the render that began the save, so emptying the list in
  // `storeMarks` does not cancel the import. If storing fails, no import starts. A failed import
  // has its own `catch`, because the marks are saved by then.
  const saveMarks = async (marks: AccountKinds): Promise<Ending> => {
    await storeMarks(marks);
    if (!isImportWaiting) return { notice: ok('Categories saved.') };
    return bringIn('bill', true).catch(endsWith('Could not import bills'));
  };
  // With no marks at all this gives an empty list, and nothing opens.
  async function listMarked(): Promise<Ending> {
    const { accounts } = await listQuickBooksAccounts(getToken);
    return { accounts: accountsOf(Object.keys(kinds), accounts) };
  }

  // The change being saved is laid over the stored preferences. Once the work ends that layer is
  // gone, and the stored values show again.
  return {
    preferences: { ...stored, ...work?.change },
    disabled: work !== undefined || screen.busy || !screen.canManage,
    work,
    accountsToClassify,
    isImportWaiting,
    billNotice,
    // The new status is put before the action ends, so that the old value does not return when the
    // laid-over change is dropped.
    changePreferences: (change: QuickBooksPreferences) =>
      start({ change }, () =>
        patchQuickBooksPreferences(change, getToken).then((now) => {
          quickBooks.put(now);
          return {};
        }, endsWith(NOT_SAVED)),
      ),
    transfer: ({ way, noun }: Transfer) =>
      start({ way, noun }, () =>
        (way === 'sync' ? sync(noun) : bringIn(noun)).catch(endsWith(`Could not ${way} ${noun}s`)),
      ),
    // `way` is set when an import will follow, and left out when marks are merely corrected.
    saveAccountKinds: (marks: AccountKinds) =>
      start({ way: isImportWaiting ? 'import' : undefined, noun: 'bill' }, () =>
        saveMarks(marks).catch(endsWith(NOT_SAVED)),
      ),
    /** Shows the marked categories, or hides the list. */
    toggleCategories() {
      // Hiding needs no request, so it does not go through `start`.
      if (accountsToClassify.length > 0) setAccountsToClassify([]);
      else start({ noun: 'bill' }, () => listMarked().catch(endsWith('Could not load the categories')));
    },
  };
}
export type QuickBooksPanel = ReturnType<typeof useQuickBooksPanel>;
