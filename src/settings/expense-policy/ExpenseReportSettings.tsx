/*
 * Lets a manager edit the expense policy while the numbered rules below the title reword
 * themselves to match. The outer component reads the policy and mounts the form once there is one;
 * without a token it shows the defaults, and nothing can be saved. The form keeps the last known
 * stored policy apart from the person's edits and lays one over the other for display. Saving
 * checks the numbers first, then merges the edits with what the server holds by then, and takes
 * the answer as the new stored policy.
 */
import { useState } from 'react';
import { SubmitButton } from '../../kit/Button';
import { DateField } from '../../kit/fields/DateField';
import { Checkbox, FormError, TextField } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { FailedState, LoadingState } from '../../kit/states';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { useUnsaved } from '../../kit/use-unsaved';
import { type NumberKind, unreadableNumber } from '../../lib/formats/typed-number';
import type { TokenGetter } from '../../lib/requests/api';
import { looksSame, saveOver } from '../../lib/requests/same-record';
import { SettingsCard } from '../SettingsCard';
import {
  DEFAULT_EXPENSE_REPORT_SETTINGS,
  type ExpensePolicy,
  formatPolicyNumber,
  getExpensePolicy,
  policyRules,
  saveExpensePolicy,
} from './expense-policy';

const THRESHOLDS = {
  mileage_rate_usd_per_mile: 'Mileage rate ($/mile)',
  mileage_rate_usd_per_mile_after: 'Rate after cutover',
  receipt_required_over_usd: 'Receipt required over ($)',
  daily_meal_budget_usd: 'Daily personal meal budget ($)',
  expense_max_age_days: 'Max receipt age (days)',
};
type Threshold = keyof typeof THRESHOLDS;

type SettingsProps = { canManage: boolean; getToken?: TokenGetter };

/** The form shows only once the policy has been read: otherwise a save would put the defaults in its place. */
export function ExpenseReportSettings({ canManage, getToken }: SettingsProps) {
  // Without a token there is nothing to read, so the loader is null and the defaults below are
  // used.
  const { value, error, reload } = useLoad(getToken ? () => getExpensePolicy(getToken) : null, [getToken]);
  const stored = getToken ? value : DEFAULT_EXPENSE_REPORT_SETTINGS;
  return (
    <SettingsCard
      title="Expense reports"
      detail="Policy for bills created from receipts. Confirmed expenses fill a simple Excel expense log; thresholds below feed the numbered rules."
    >
      {error && <FailedState title="The expense policy could not be loaded" why={error} onRetry={reload} />}
      {stored ? (
        <PolicyForm stored={stored} canManage={canManage} getToken={getToken} />
      ) : (
        !error && <LoadingState label="Loading the expense policy…" />
      )}
    </SettingsCard>
  );
}

function PolicyForm({ stored, canManage, getToken }: { stored: ExpensePolicy } & SettingsProps) {
  // Takes `stored` at mount only. After that, this state follows the form's own saves, and a later
  // value of the prop does not replace it.
  const [saved, setSaved] = useState(stored);
  // Holds just the fields that were touched. Untouched ones keep following `saved`, so a
  // colleague's change to them shows up once `saved` is updated.
  const [edits, setEdits] = useState<Partial<ExpensePolicy>>({});
  const policy = { ...saved, ...edits };
  const [isSaved, setIsSaved] = useState(false);
  const { busy, error, setError, save } = useSaving({ onDone: () => setIsSaved(true) });
  // Compares values instead of asking whether `edits` is empty: a rate changed from 0.725 to 0.7
  // and back again no longer counts as unsaved. Without a token nothing could be saved, so there
  // is no warning either.
  useUnsaved(getToken !== undefined && !busy && !looksSame(saved, policy));
  const area = useKeptFocus<HTMLFormElement>(busy);
  // Any change takes the "Saved" message away, since it would no longer be true of what is on
  // screen.
  const change = (changes: Partial<ExpensePolicy>) => {
    setEdits({ ...edits, ...changes });
    setIsSaved(false);
  };
  // A field that hands back no number stores 0, because the policy type has no room for an empty
  // threshold.
  const threshold = (field: Threshold, kind?: NumberKind) => (
    <NumberField
      label={THRESHOLDS[field]}
      kind={kind}
      readOnly={busy}
      value={policy[field]}
      onChange={(value) => change({ [field]: value ?? 0 })}
    />
  );
  function submit() {
    if (!getToken) return;
    setIsSaved(false);
    // Pairs each label with its value, so the check gets the names the person sees on the form,
    // not the field names of the API.
    const fields = Object.entries(THRESHOLDS).map(([field, label]) => [label, policy[field as Threshold]]);
    const unreadable = unreadableNumber(Object.fromEntries(fields));
    // Stops before any request and puts the message where a failed save would show its own.
    if (unreadable) setError(unreadable);
    else void save(() => send(getToken));
  }
  async function send(getToken: TokenGetter) {
    // `shown` and `typed` together tell which fields the person changed, and `read` fetches the
    // policy as it is stored now.
    const answer = await saveOver({
      shown: saved,
      typed: policy,
      read: () => getExpensePolicy(getToken),
      send: (merged) => saveExpensePolicy(merged, getToken),
      // The merged policy is ignored here: with the newer stored one in `saved`, laying `edits`
      // over it again gives the person's version.
      show: (_, stored) => setSaved(stored),
      what: 'the expense policy',
    });
    // The answer becomes the base before the edits are cleared, so the fields keep their values.
    // If the save throws, neither line runs and the edits stay for another try.
    setSaved(answer);
    setEdits({});
  }
  // `noValidate` turns the browser's own checks off and leaves them to `submit`. A role that can't
  // manage the policy gets a disabled fieldset and a sentence in place of the button.
  return (
    <form
      ref={area}
      noValidate
      className="space-y-4 outline-none"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew, losing the
        // edits.
        event.preventDefault();
        submit();
      }}
    >
      <PolicyRules policy={policy} />
      <fieldset disabled={!canManage} className="grid min-w-0 grid-cols-1 items-end gap-4 sm:grid-cols-3">
        <div className="col-span-full">
          <TextField
            label="Company name on the form"
            placeholder="Your organization"
            readOnly={busy}
            value={policy.company_name}
            onChange={({ target }) => change({ company_name: target.value })}
          />
        </div>
        {threshold('mileage_rate_usd_per_mile')}
        {threshold('mileage_rate_usd_per_mile_after')}
        <DateField
          label="Mileage rate cutover date"
          readOnly={busy}
          value={policy.mileage_rate_cutover_date ?? ''}
          onChange={(day) => change({ mileage_rate_cutover_date: day || null })}
        />
        {threshold('receipt_required_over_usd', 'money')}
        {threshold('daily_meal_budget_usd', 'money')}
        {threshold('expense_max_age_days')}
        <div className="col-span-full">
          <Checkbox
            label="Wine is not reimbursable on personal meals (defaults unchecked)"
            disabled={busy}
            checked={policy.wine_not_reimbursable_on_personal}
            onChange={(checked) => change({ wine_not_reimbursable_on_personal: checked })}
          />
        </div>
      </fieldset>
      <FormError>{error}</FormError>
      {canManage ? (
        <div className="flex items-center gap-3">
          <SubmitButton busy={busy} disabled={!getToken}>
            {busy ? 'Saving…' : 'Save'}
          </SubmitButton>
          <p role="status" className="font-medium text-success">
            {isSaved && 'Saved'}
          </p>
        </div>
      ) : (
        <p className="text-ink-3">Your role cannot change expense settings.</p>
      )}
    </form>
  );
}

/**
 * Gets the policy with the unsaved edits in it, so the rules change as the person types. Their
 * text is also the list key, which requires that no two rules read the same.
 */
const PolicyRules = ({ policy }: { policy: ExpensePolicy }) => (
  <div className="space-y-2 rounded-md bg-sunken p-4 text-ink-2">
    <h3 className="font-semibold text-ink">Policy rules</h3>
    <ol className="list-decimal space-y-1.5 pl-5 marker:text-ink-3">
      {policyRules(policy).map((rule) => (
        <li key={rule}>{rule}</li>
      ))}
    </ol>
    {policy.wine_not_reimbursable_on_personal && (
      <p>
        Wine is not reimbursable on personal meals (excluded by default on review); client / business meals include wine
        unless unchecked.
      </p>
    )}
    <p>
      Daily personal meal budget: ${formatPolicyNumber(policy.daily_meal_budget_usd)} (soft cap — overages stay on the
      form with a note).
    </p>
  </div>
);
