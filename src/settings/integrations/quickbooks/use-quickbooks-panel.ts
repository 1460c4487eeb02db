import { useState } from 'react';
import {
  billImportNeedsAccounts,
  importQuickBooksBills,
  importQuickBooksCustomers,
  importQuickBooksInvoices,
  importQuickBooksVendors,
  patchQuickBooksPreferences,
  type QuickBooksAccountToClassify,
  type QuickBooksPreferences,
  syncQuickBooksBills,
  syncQuickBooksCustomers,
  syncQuickBooksInvoices,
  syncQuickBooksVendors,
} from '../../../connections/quickbooks-api';
import { useSaving } from '../../../kit/use-saving';
import type { TokenGetter } from '../../../lib/requests/api';
import { failed, type Outcome, problem } from '../outcome';
import type { Integrations } from '../use-integrations';
import { type AccountKinds, accountKindsChange, importOutcome, type Noun, syncOutcome } from './transfer-results';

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

export type Transfer = { way: 'sync' | 'import'; noun: Noun };
/** What is under way. A `change` shows at once, and is gone again if its save fails. */
type Work = Partial<Transfer> & { change?: QuickBooksPreferences };

/** Runs the switches, syncs and imports of a connected QuickBooks, one at a time. */
export function useQuickBooksPanel(screen: Integrations, stored: QuickBooksPreferences, getToken: TokenGetter) {
  const { busy, busyWith: work, save } = useSaving<Work>();
  const [accountsToClassify, setAccountsToClassify] = useState<QuickBooksAccountToClassify[]>([]);
  const [billNotice, setBillNotice] = useState<Outcome>();

  function start(started: Work, action: () => Promise<Outcome | undefined>) {
    const report = (outcome?: Outcome) => {
      screen.setNotice(outcome);
      if (started.noun === 'bill') setBillNotice(outcome);
    };
    return save(() => {
      report();
      return action().then(report);
    }, started);
  }

  /** Resolves to nothing when the change is saved. */
  const store = (change: QuickBooksPreferences) =>
    patchQuickBooksPreferences(change, getToken).then(
      (status) => void screen.quickBooks.put(status),
      failed(NOT_SAVED),
    );

  async function sync(noun: Noun) {
    if (noun === 'bill' && !stored.default_vendor_bill_account_id) {
      return problem('Pick a default QuickBooks account below, then try Sync bills again.');
    }
    return syncOutcome(noun, await SYNCS[noun](getToken));
  }

  async function bringIn(noun: Noun, isRetry = false) {
    // An import that failed, or whose answer was lost, may have added records too.
    const answer = await IMPORTS[noun](getToken).finally(screen.onImported);
    if (!billImportNeedsAccounts(answer)) {
      if (noun === 'bill') setAccountsToClassify([]);
      return importOutcome(noun, answer);
    }
    setAccountsToClassify(answer.accounts ?? []);
    return problem(
      isRetry
        ? 'Some QuickBooks accounts still have no type. Choose one for each, then save.'
        : 'Choose what bills coded to these QuickBooks accounts become in Plovrin, then save to import.',
    );
  }

  return {
    preferences: { ...stored, ...work?.change },
    disabled: busy || screen.busy,
    work,
    accountsToClassify,
    billNotice,
    changePreferences: (change: QuickBooksPreferences) => start({ change }, () => store(change)),
    transfer: ({ way, noun }: Transfer) =>
      start({ way, noun }, () =>
        (way === 'sync' ? sync(noun) : bringIn(noun)).catch(failed(`Could not ${way} ${noun}s`)),
      ),
    saveAccountKinds: (marks: AccountKinds) =>
      start({ way: 'import', noun: 'bill' }, async () => {
        const failure = await store(accountKindsChange(stored, marks));
        if (failure) return failure;
        setAccountsToClassify([]);
        return bringIn('bill', true).catch(failed('Could not import bills'));
      }),
  };
}
export type QuickBooksPanel = ReturnType<typeof useQuickBooksPanel>;
