/*
 * Turns the records found in mail into findings and into the texts that the inbox and the daily
 * briefing show. Records are first grouped and sorted, so that the later functions can rely on the
 * first member of a group as its primary. What a record proposes is of unknown shape, so it is
 * read through helpers that answer with an empty text, undefined or an empty list instead of
 * throwing. Nothing here keeps state or reads the clock: the current time is passed in.
 */
import type { InboxScanStatus } from '../../connections/inbox-scan-api';
import { joinParts } from '../../lib/formats/names';
import { pluralize } from '../../lib/formats/plural';
import { type Sparse, withDefaults } from '../../lib/sparse';
import type { ApproveResult, BankMatchCandidate, InboxSuggestion } from './inbox-api';

/** One finding. Its first member, the primary, stands for it in the row and in the review. */
export type SuggestionGroup = [InboxSuggestion, ...InboxSuggestion[]];

/** What the daily briefing knows of the inbox. */
export type InboxBrief = {
  count: number;
  top: string[];
  /**
   * True only while checks are enabled and the last known scan carries no error, so it can be
   * false although enabled is true.
   */
  watching: boolean;
  enabled: boolean;
  gmailRead: boolean;
  running: boolean;
  /**
   * A finished sentence, worded for the moment passed to briefOf; it does not age by itself.
   */
  checked: string;
};

export const UNCONFIRMED_PAYMENT = 'Recorded as not confirmed until you see the money arrive.';
export const NEEDS_ACCESS = 'Ask someone with access to add this.';
export const BANK_DETAILS_WARNING =
  'Plovrin never changes bank details from an email: this is a common way to steal payments. Call them on a number you already have before changing anything.';

/**
 * Kinds that can lead a finding, and also the ones for which amountText shows an amount.
 */
const PRIMARY_SUGGESTION_KINDS = ['bill', 'purchase_order', 'payment', 'bank_transaction'];
const leads = ({ kind }: InboxSuggestion) => PRIMARY_SUGGESTION_KINDS.includes(kind);

export function groupSuggestions(suggestions: InboxSuggestion[]): SuggestionGroup[] {
  const groups = new Map<string, SuggestionGroup>();
  // Setting a key again keeps its first place in the Map, so the groups follow the first record of
  // each key. Starting each array with the record keeps the group non-empty, as its type demands.
  for (const one of suggestions) groups.set(one.group_key, [one, ...(groups.get(one.group_key) ?? [])]);
  // Leading kinds come first and the lower id decides between equals, so the primary does not
  // depend on the order of the answer within a group.
  return [...groups.values()].map((group) => group.sort((a, b) => Number(leads(b)) - Number(leads(a)) || a.id - b.id));
}

export function parseSender(display: string) {
  const [, before = '', inside = display] = /^([^<]*)<([^>]+)>/.exec(display) ?? [];
  const address = inside.trim().toLowerCase();
  const domain = address.includes('@') ? address.slice(address.lastIndexOf('@') + 1) : '';
  // The quotes go after the trimming, since they count only at the very ends. An empty name falls
  // back to the address.
  return { name: before.trim().replace(/^"|"$/g, '') || address, address, domain };
}

export function scanCheckedLabel(scannedAt: string | null | undefined, now: number) {
  if (!scannedAt) return 'Not checked yet';
  // Rounded down at each step: 119 minutes are 1 h, and 1440 are 24 hours and so 1 day. A negative
  // age passes both hour tests and ends as 'just now'.
  const minutes = Math.floor((now - Date.parse(scannedAt)) / 60_000);
  const hours = Math.floor(minutes / 60);
  if (hours >= 24) return `Checked ${pluralize(Math.floor(hours / 24), 'day')} ago`;
  if (hours >= 1) return `Checked ${hours} h ago`;
  return minutes >= 1 ? `Checked ${minutes} min ago` : 'Checked just now';
}

export const briefOf = (groups: SuggestionGroup[], scan: InboxScanStatus, now: number): InboxBrief => ({
  count: groups.length,
  top: groups.map(([primary]) => primary.summary),
  watching: scan.enabled && !scan.error,
  enabled: scan.enabled,
  gmailRead: scan.gmail_read,
  running: scan.running,
  checked: scanCheckedLabel(scan.scanned_at, now),
});

/**
 * Follows the keys one by one. Once a step is not an object, the rest of the walk stays undefined,
 * so a missing parent needs no check by the caller.
 */
const valueAt = (object: unknown, keys: string[]) =>
  keys.reduce<unknown>((value, key) => (value instanceof Object ? Reflect.get(value, key) : undefined), object);

export function textAt(object: unknown, ...keys: string[]) {
  const value = valueAt(object, keys);
  return typeof value === 'string' ? value : '';
}

export function positiveNumberAt(object: unknown, ...keys: string[]) {
  // Numeric text counts too: '4' gives 4. A missing value becomes NaN and null becomes 0, and both
  // fail the comparison, as do 0 and negative numbers.
  const value = Number(valueAt(object, keys));
  return value > 0 ? value : undefined;
}

export const bankDetailsChanged = ({ proposed }: InboxSuggestion) => proposed.bank_details_changed === true;

export function matchCandidatesOf({ proposed: { candidates } }: InboxSuggestion): BankMatchCandidate[] {
  // The proposal is not checked against a type, so anything but an array counts as no candidates.
  const rows: Sparse<BankMatchCandidate, 'number' | 'company_name' | 'balance' | 'reasons'>[] = Array.isArray(
    candidates,
  )
    ? candidates
    : [];
  return rows.map((row) => withDefaults(row, { number: '', company_name: '', balance: 0, reasons: [] }));
}

export const isUnmatchedBankNotice = (primary: InboxSuggestion) =>
  primary.kind === 'bank_transaction' && matchCandidatesOf(primary).length === 0;

export const needsAccess = (group: SuggestionGroup) => group.some((one) => one.needs_access);

const twoDecimals = new Intl.NumberFormat('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 });
export const formatDecimal2 = (value: unknown) => twoDecimals.format(Number(value ?? 0));

/** The proposed amount as text, or the empty text when the mail gave none that can be read. */
export function amountText(primary: InboxSuggestion) {
  const { amount } = primary.proposed;
  // Null needs its own test because Number(null) is 0 and would be shown as 0.00. A text such as
  // '12 EUR' becomes NaN and is left out.
  const isReadable = amount !== undefined && amount !== null && Number.isFinite(Number(amount));
  return leads(primary) && isReadable ? formatDecimal2(amount) : '';
}

export const otherSummaries = ([, ...others]: SuggestionGroup) => joinParts(others.map(({ summary }) => summary));

export const addedText = (primary: InboxSuggestion, { result_type, attachment }: ApproveResult) =>
  result_type === 'bill' && !attachment && primary.has_attachment ? 'Added, without the document' : 'Added';
