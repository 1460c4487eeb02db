import type {
  QuickBooksAccount,
  QuickBooksAccountKind,
  QuickBooksAccountToClassify,
  QuickBooksImportResult,
  QuickBooksPreferences,
  QuickBooksSyncResult,
} from '../../../connections/quickbooks-api';
import { joinParts } from '../../../lib/formats/names';
import { type Outcome, ok, problem } from '../outcome';

/** A kind of record that travels between Plovrin and QuickBooks. */
export type Noun = 'customer' | 'invoice' | 'supplier' | 'bill';

const MOST_DETAILS = 3;
const nounFor = (count: number, noun: Noun) => (count === 1 ? noun : `${noun}s`);
const detailsOf = (failures?: { detail: string | null }[] | null) =>
  (failures ?? []).slice(0, MOST_DETAILS).map(({ detail }) => detail);

export function syncOutcome(noun: Noun, { synced, failed }: QuickBooksSyncResult): Outcome {
  const done = `Synced ${synced.length} ${nounFor(synced.length, noun)}`;
  if (failed.length > 0) {
    return problem(joinParts([`${done}. ${failed.length} could not be synced.`, ...detailsOf(failed)], ' '));
  }
  if (synced.length > 0) return ok(`${done} to QuickBooks.`);
  return ok(
    noun === 'bill'
      ? 'No bills to sync. Only approved, unpaid bills with a linked QuickBooks vendor are sent.'
      : `No ${noun}s to sync.`,
  );
}

export function importOutcome(noun: Noun, result: QuickBooksImportResult): Outcome {
  const { created, linked, skipped, failed } = result;
  const list = noun === 'supplier' ? 'vendor' : noun;
  const skips = result[`skipped_${list}s`] ?? [];
  const linkedLabel = noun === 'invoice' || noun === 'bill' ? 'Already linked' : 'Linked';
  const parts = [
    `Imported ${created} new ${nounFor(created, noun)}. ${linkedLabel} ${linked}. Skipped ${skipped}. Failed ${failed}.`,
    ...detailsOf(result[`failed_${list}s`]),
    ...skips
      .slice(0, MOST_DETAILS)
      .map((skip) => `${('name' in skip ? skip.name : skip.number) ?? '—'}: ${skip.detail ?? '—'}`),
    skips.length > MOST_DETAILS && `${skips.length - MOST_DETAILS} more were skipped.`,
  ];
  return { tone: failed > 0 ? 'error' : 'ok', text: joinParts(parts, ' ') };
}

export type AccountKinds = Record<string, QuickBooksAccountKind>;

/** An object lists its whole-number keys in ascending order before all others, so the lowest account comes first. */
export const billAccountIds = (kinds?: AccountKinds | null) =>
  Object.keys(kinds ?? {}).filter((id) => kinds?.[id] === 'vendor_bill');

/** Only a Bill can be the default account. While there is none, the first marked one becomes it. */
function defaultAccountAfter(marks: AccountKinds, { default_vendor_bill_account_id: id }: QuickBooksPreferences) {
  if (!id) return billAccountIds(marks)[0];
  return marks[id] === 'expense_report' ? null : id;
}

/** The change that stores new marks. */
export const accountKindsChange = (stored: QuickBooksPreferences, marks: AccountKinds): QuickBooksPreferences => ({
  bill_account_kinds: { ...stored.bill_account_kinds, ...marks },
  default_vendor_bill_account_id: defaultAccountAfter(marks, stored),
});

/** The marked accounts as an import lists them. An account that QuickBooks no longer names keeps its mark. */
export const accountsOf = (ids: string[], accounts: QuickBooksAccount[]): QuickBooksAccountToClassify[] =>
  ids.map((id) => {
    const { name = null, account_type = null } = accounts.find((account) => account.id === id) ?? {};
    return { quickbooks_account_id: id, name, account_type };
  });

/** Names the first bill that is coded to the account, or is empty. */
export function sampleLine({ samples }: QuickBooksAccountToClassify) {
  const [first, ...more] = samples ?? [];
  if (!first) return '';
  const { number, vendor, amount, description } = first;
  const parts = joinParts([number && `Bill ${number}`, vendor, Boolean(amount) && `$${amount}`, description]);
  return parts && `On ${parts}${more.length > 0 ? ` (+${more.length} more)` : ''}`;
}
