/*
 * Two controls that decide what QuickBooks accounts mean for bills. The mapper collects button
 * presses in local state, lays them over the stored marks to show the current choice, and hands
 * over the differences when its save button is pressed. The picker loads account names for the ids
 * marked as bills and passes on a new default as soon as it is chosen. Neither of them stores
 * anything: the parent does that through `onSave` and `onChange`.
 */
import { useState } from 'react';
import {
  listQuickBooksAccounts,
  type QuickBooksAccount,
  type QuickBooksAccountToClassify,
  type QuickBooksPreferences,
} from '../../../connections/quickbooks-api';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../../kit/Button';
import { AppSelect } from '../../../kit/fields/AppSelect';
import { useLoad } from '../../../kit/use-load';
import { pluralize } from '../../../lib/formats/plural';
import type { TokenGetter } from '../../../lib/requests/api';
import { type AccountKinds, billAccountIds, sampleLine } from './transfer-results';

/**
 * `as const` keeps each `kind` a literal type instead of a plain string, so that a pressed kind
 * fits `AccountKinds`. The order here is the order of the two buttons.
 */
const KINDS = [
  { kind: 'vendor_bill', label: 'Bill' },
  { kind: 'expense_report', label: 'Expense' },
] as const;

type BillAccountKindMapperProps = {
  accounts: QuickBooksAccountToClassify[];
  /** The marks that the categories have already. */
  stored: AccountKinds;
  /** Whether an import waits for the marks. */
  importsNext: boolean;
  disabled: boolean;
  /** Gets the changed marks alone. */
  onSave: (marks: AccountKinds) => void;
};

/** Asks what the bills coded to each QuickBooks account become on import. */
export function BillAccountKindMapper(props: BillAccountKindMapperProps) {
  const { accounts, stored, importsNext, disabled, onSave } = props;
  // Presses are kept apart from `stored`, so newly stored marks still show through for accounts
  // that nobody has pressed here.
  const [pressed, setPressed] = useState<AccountKinds>({});
  // The later spread wins: with 90 stored as `vendor_bill` and pressed as `expense_report`, the
  // row shows Expense.
  const marks = { ...stored, ...pressed };
  // Pressing a row back to its stored kind takes it out again. With 90 stored as `vendor_bill`,
  // pressing Expense and then Bill leaves nothing changed, and the save button turns off.
  const changed = Object.fromEntries(Object.entries(pressed).filter(([id, kind]) => kind !== stored[id]));
  // A stored mark counts as much as a pressed one, so the person need not press rows that are
  // marked already.
  const isComplete = accounts.every(({ quickbooks_account_id }) => marks[quickbooks_account_id]);
  return (
    <section aria-label="Categories to map" className="bg-sunken p-4">
      <h3 className="font-medium text-ink">
        {pluralize(accounts.length, 'category', 'categories')} {importsNext && 'on these bills '}— Bill or Expense?
      </h3>
      <p className="mt-0.5 text-xs">
        {importsNext
          ? 'Only categories that appear on the bills you are importing. You can mark several as Bill and several as Expense. We remember each choice.'
          : 'A change holds from the next import on. What was imported before stays as it is.'}
      </p>
      <ul className="my-2 divide-y divide-line">
        {accounts.map((account) => {
          const id = account.quickbooks_account_id;
          // `||` rather than `??`, because a name of blanks trims to an empty string and must also
          // fall back to the account number.
          const name = account.name?.trim() || `Account #${id}`;
          return (
            <li key={id} className="flex flex-wrap items-center gap-x-4 gap-y-2 py-2.5">
              <div className="min-w-0 flex-1 basis-48 [overflow-wrap:anywhere]">
                <span className="mr-2 font-medium text-ink">{name}</span>
                <span className="text-xs">{account.account_type}</span>
                <p className="text-xs">{sampleLine(account)}</p>
              </div>
              <fieldset aria-label={`Bring ${name} in as`} className="flex gap-1.5">
                {KINDS.map(({ kind, label }) => (
                  <SecondaryButton
                    key={kind}
                    aria-pressed={marks[id] === kind}
                    className="aria-pressed:border-invert aria-pressed:bg-invert aria-pressed:text-on-invert"
                    disabled={disabled}
                    onClick={() => setPressed({ ...pressed, [id]: kind })}
                  >
                    {label}
                  </SecondaryButton>
                ))}
              </fieldset>
            </li>
          );
        })}
      </ul>
      <PrimaryButton
        size="sm"
        className="tap"
        disabled={disabled || !isComplete || Object.keys(changed).length === 0}
        onClick={() => onSave(changed)}
      >
        {importsNext ? 'Save and import' : 'Save'}
      </PrimaryButton>
    </section>
  );
}

/**
 * Account 90 named "Rent" of type "Expense" becomes "Rent (Expense)"; without a type the name
 * stands alone.
 */
function optionsOf(ids: string[], accounts: QuickBooksAccount[]) {
  // Filtering the accounts rather than mapping the ids gives the options the order of the
  // QuickBooks list.
  const named = accounts
    .filter(({ id }) => ids.includes(id))
    .map(({ id, name, account_type }) => ({ value: id, label: account_type ? `${name} (${account_type})` : name }));
  // If none of the ids is in the list, the picker still offers them by number, such as "Account
  // #90".
  const choices = named.length > 0 ? named : ids.map((id) => ({ value: id, label: `Account #${id}` }));
  // The empty value stands for no default; the picker turns it back into `null` for the settings.
  return [{ value: '', label: 'None' }, ...choices];
}

type DefaultBillAccountPickerProps = {
  preferences: QuickBooksPreferences;
  disabled: boolean;
  getToken: TokenGetter;
  onChange: (change: QuickBooksPreferences) => void;
};

export function DefaultBillAccountPicker({ preferences, disabled, getToken, onChange }: DefaultBillAccountPickerProps) {
  const ids = billAccountIds(preferences.bill_account_kinds);
  // Without a marked account there is no loader, so no list is requested. `ids` is a new array on
  // each render, so its joined text serves as the dependency: "90,100" stays equal until the marks
  // themselves change.
  const { value, loading, error, reload } = useLoad(ids.length > 0 ? () => listQuickBooksAccounts(getToken) : null, [
    getToken,
    ids.join(),
  ]);
  return (
    <section aria-label="Default QuickBooks bill account" className="text-xs">
      <h3 className="font-medium text-ink">Default category for bills sent to QuickBooks</h3>
      <p className="mb-1.5 text-ink-3">
        Only categories you already marked as Bill when importing. Not the full chart of accounts.
      </p>
      {ids.length === 0 && <p>None yet — use Import bills and mark categories as Bill first.</p>}
      {loading && <p>Loading…</p>}
      {error && (
        <p role="alert" className="text-danger">
          Could not load names: {error} <LinkButton onClick={reload}>Retry</LinkButton>
        </p>
      )}
      {value && (
        <AppSelect
          aria-label="Default QuickBooks category"
          className="w-full max-w-sm"
          disabled={disabled}
          options={optionsOf(ids, value.accounts)}
          value={preferences.default_vendor_bill_account_id ?? ''}
          onChange={(id) => onChange({ default_vendor_bill_account_id: id || null })}
        />
      )}
    </section>
  );
}
