/*
 * Lists the QuickBooks switches and puts beneath each the buttons or pickers that it unlocks. One
 * panel object from useQuickBooksPanel carries the preferences, the running work and the handlers
 * to all the rows, so they are disabled together. A switch changes a stored preference, and a
 * transfer starts only when its button is pressed. Importing bills can also bring up categories to
 * mark, and the default among them decides whether bills can be sent out.
 */
import type { ReactNode } from 'react';
import type { QuickBooksPreferences, QuickBooksStatus } from '../../../connections/quickbooks-api';
import { SecondaryButton } from '../../../kit/Button';
import { ToggleRow } from '../../../kit/fields/Switch';
import type { TokenGetter } from '../../../lib/requests/api';
import { OutcomeLine } from '../IntegrationCard';
import type { Integrations } from '../use-integrations';
import { BillAccountKindMapper, DefaultBillAccountPicker } from './bill-accounts';
import { QuickBooksPaymentsFees } from './QuickBooksPaymentsFees';
import { type QuickBooksPanel, useQuickBooksPanel } from './use-quickbooks-panel';
import type { Transfer } from './work-under-way';

/**
 * What a row needs in order to draw and store one switch. The table below adds the direction, the
 * kind of record and the button's text.
 */
type Setting = {
  /**
   * The two excluded preferences hold an account and a set of marks, not on or off, and have
   * controls of their own.
   */
  field: Exclude<keyof QuickBooksPreferences, 'default_vendor_bill_account_id' | 'bill_account_kinds'>;
  label: string;
  detail: string;
};

/** The switches that each bring one button. Sending bills out needs more, and stands apart. */
const TRANSFERS: (Setting & Transfer & { button: string })[] = [
  {
    field: 'invoices',
    label: 'Sync Invoices',
    detail: 'Copy issued invoices into QuickBooks. Nothing is sent until you sync.',
    way: 'sync',
    noun: 'invoice',
    button: 'Sync invoices',
  },
  {
    field: 'invoices_from_quickbooks',
    label: 'Sync QuickBooks → Plovrin (invoices)',
    detail: 'Bring in QuickBooks invoices for linked customers. Nothing is imported until you import.',
    way: 'import',
    noun: 'invoice',
    button: 'Import invoices',
  },
  {
    field: 'customers_to_quickbooks',
    label: 'Sync Plovrin → QuickBooks',
    detail: 'Every customer is sent. Nothing is sent until you sync.',
    way: 'sync',
    noun: 'customer',
    button: 'Sync customers',
  },
  {
    field: 'customers_from_quickbooks',
    label: 'Sync QuickBooks → Plovrin',
    detail: 'Bring in every active QuickBooks customer. Nothing is imported until you import.',
    way: 'import',
    noun: 'customer',
    button: 'Import from QuickBooks',
  },
  {
    field: 'vendors_to_quickbooks',
    label: 'Sync Plovrin → QuickBooks (suppliers)',
    detail: 'Every supplier is sent to QuickBooks as a vendor. Nothing is sent until you sync.',
    way: 'sync',
    noun: 'supplier',
    button: 'Sync suppliers',
  },
  {
    field: 'vendors_from_quickbooks',
    label: 'Sync QuickBooks → Plovrin (vendors)',
    detail: 'Bring in every active QuickBooks vendor as a supplier. Nothing is imported until you import.',
    way: 'import',
    noun: 'supplier',
    button: 'Import vendors',
  },
  {
    field: 'bills_from_quickbooks',
    label: 'Sync QuickBooks → Plovrin (bills)',
    detail:
      'Pull linked-vendor bills. New categories on those bills are listed for you to mark as Bill or Expense — then remembered.',
    way: 'import',
    noun: 'bill',
    button: 'Import bills',
  },
];

type QuickBooksPreferencesPanelProps = { screen: Integrations; status: QuickBooksStatus; getToken: TokenGetter };

/**
 * In the table's rows the transfer parts are split off, and the rest is spread into the row as its
 * field and caption. The bill import alone gets a second button, for changing marks. The category
 * list follows the table and stays away while there is nothing to classify, whether an import or
 * "Change categories" would fill it.
 */
export function QuickBooksPreferencesPanel({ screen, status, getToken }: QuickBooksPreferencesPanelProps) {
  // Called once here and passed down, so that a transfer begun in one row is known to all the
  // others.
  const panel = useQuickBooksPanel(screen, status, getToken);
  // The notice is keyed by its text further down. A different text therefore mounts a new line,
  // which scrolls into view again, while a render with the same text leaves the page where it is.
  const { preferences, disabled, accountsToClassify, billNotice } = panel;
  // Null, undefined and an empty id all count as no default. "Sync bills out" is then blocked and
  // a hint explains how to get one, while the picker above stays available.
  const hasDefault = Boolean(preferences.default_vendor_bill_account_id);
  return (
    <div className="-mx-4 -mb-4 divide-y divide-line border-line border-t">
      <SettingRow
        panel={panel}
        field="payments"
        label="Enable QuickBooks Payments"
        detail="Show a QuickBooks pay link on issued invoices."
      >
        <QuickBooksPaymentsFees />
      </SettingRow>
      {TRANSFERS.map(({ way, noun, button, ...setting }) => (
        <SettingRow key={setting.field} panel={panel} {...setting}>
          {preferences[setting.field] && (
            <div className="flex flex-wrap gap-2">
              <TransferButton panel={panel} way={way} noun={noun} button={button} />
              {noun === 'bill' && <CategoriesButton panel={panel} />}
            </div>
          )}
        </SettingRow>
      ))}
      {accountsToClassify.length > 0 && (
        <BillAccountKindMapper
          accounts={accountsToClassify}
          stored={status.preferences.bill_account_kinds ?? {}}
          importsNext={panel.isImportWaiting}
          disabled={disabled}
          onSave={panel.saveAccountKinds}
        />
      )}
      <SettingRow
        panel={panel}
        field="bills"
        label="Sync Bills (Plovrin → QuickBooks)"
        detail="Push approved Plovrin bills to QuickBooks. Uses categories you already marked as Bill."
      >
        {preferences.bills && (
          <>
            <DefaultBillAccountPicker
              preferences={preferences}
              disabled={disabled}
              getToken={getToken}
              onChange={panel.changePreferences}
            />
            <TransferButton panel={panel} way="sync" noun="bill" button="Sync bills out" isBlocked={!hasDefault} />
            {!hasDefault && (
              <p className="text-ink-3 text-xs">
                Import bills first and mark at least one category as Bill — that becomes the default for syncing out.
              </p>
            )}
          </>
        )}
      </SettingRow>
      {billNotice && (
        <div key={billNotice.text} className="p-4">
          <OutcomeLine outcome={billNotice} comesIntoView />
        </div>
      )}
    </div>
  );
}

/**
 * A preference that was never stored shows as off, because only true counts as on. A change hands
 * over that one field, for example { invoices: true }, and not the whole set. The children are
 * false while a switch is off, and the padded box is then left out.
 */
const SettingRow = ({
  panel,
  field,
  children,
  ...caption
}: Setting & { panel: QuickBooksPanel; children: ReactNode }) => (
  <div>
    <ToggleRow
      {...caption}
      checked={panel.preferences[field] === true}
      disabled={panel.disabled}
      onChange={(isOn) => panel.changePreferences({ [field]: isOn })}
    />
    {children && <div className="space-y-3 px-4 pb-3">{children}</div>}
  </div>
);

/**
 * isBlocked adds a reason of the button's own to the panel-wide disabling; here it is the missing
 * default category for bills.
 */
type TransferButtonProps = Transfer & { panel: QuickBooksPanel; button: string; isBlocked?: boolean };

/**
 * The button hands its direction and noun to the panel and learns from the panel's work whether it
 * is the one running. It keeps no state, so a panel that is opened again during a transfer can
 * show it as busy.
 */
function TransferButton({ panel, way, noun, button, isBlocked }: TransferButtonProps) {
  // Both parts must match, since imports and syncs share their nouns. While bills are being
  // imported, "Import bills" reads "Importing…" and "Sync bills out" keeps its label.
  const isRunning = panel.work?.way === way && panel.work.noun === noun;
  const progress = way === 'sync' ? 'Syncing…' : 'Importing…';
  return (
    <SecondaryButton
      busy={isRunning}
      disabled={panel.disabled || isBlocked}
      onClick={() => panel.transfer({ way, noun })}
    >
      {isRunning ? progress : button}
    </SecondaryButton>
  );
}

/** A category that was marked wrongly would make an expense report of each of its bills. */
const CategoriesButton = ({ panel }: { panel: QuickBooksPanel }) =>
  Object.keys(panel.preferences.bill_account_kinds ?? {}).length > 0 && (
    <SecondaryButton
      aria-expanded={panel.accountsToClassify.length > 0}
      disabled={panel.disabled}
      onClick={panel.toggleCategories}
    >
      Change categories
    </SecondaryButton>
  );
