import { Checkbox, TextField } from '../../../kit/fields/Field';
import { SelectField } from '../../../kit/fields/SelectField';
import { accountOptions } from '../../invoice-api';
import { keepSelectedAttachments, workDocumentsOf } from '../attachments';
import type { Editor } from '../editor';
import { contactWithEmail } from '../form-defaults';
import { chooseReceivingAccount } from '../save-live';
import type { EditorSettings } from '../use-editor-settings';
import { CompanyAddressesEditor } from './CompanyAddressesEditor';
import { CustomerPicker } from './CustomerPicker';
import { chooseByHand, createCustomer, saveAddresses } from './save-customer';

type Props = { editor: Editor };

/** Who is billed and for which work, and how the customer is reached. */
export function CustomerFields({ editor }: Props) {
  const { host, customers, works, form, settings, change } = editor;
  const customer = customers.find(({ id }) => id === form.companyId);
  const { invoice } = settings;

  function chooseWork(workId: string) {
    const documentIds = workDocumentsOf(works, workId).map(({ id }) => id);
    change((now) => ({ workId, attachments: keepSelectedAttachments(now.attachments, documentIds) }));
  }

  return (
    <div className="grid grid-cols-1 gap-4 sm:grid-cols-2">
      {invoice ? (
        <TextField label="Customer *" disabled value={invoice.company_name || 'Customer'} />
      ) : (
        <CustomerPicker
          customers={customers}
          value={form.companyId}
          rights={host.customerRights}
          onChange={(companyId) => chooseByHand(editor, companyId)}
          onCreate={(created) => createCustomer(editor, created)}
        />
      )}
      <SelectField
        label="Linked work"
        disabled={invoice !== undefined}
        placeholder={invoice?.work_name || 'None'}
        options={[{ value: '', label: 'None' }, ...works.map(({ id, name }) => ({ value: id, label: name }))]}
        value={form.workId}
        onChange={chooseWork}
      />
      {customer && (
        <CompanyAddressesEditor
          key={customer.id}
          company={customer}
          onSave={host.customerRights.mayManage ? (edits) => saveAddresses(editor, customer, edits) : undefined}
        />
      )}
      {settings.hasServerCustomer && (
        <>
          <BillingContact editor={editor} />
          <AccountSelect editor={editor} />
        </>
      )}
    </div>
  );
}

/** Whether saving would add a contact, which this person's role may not allow. An address that was saved stays. */
function lacksContactRight({ host, form, settings, opened }: Editor) {
  const email = form.contactEmail.trim().toLowerCase();
  // While an address on file is being typed, nothing is wrong yet.
  const isOnFile = settings.contacts.some((contact) => contact.email?.toLowerCase().startsWith(email));
  const isStored = form.contactEmail === opened?.choices.contactEmail;
  const isNew = settings.areContactsKnown && !isOnFile && !isStored;
  return isNew && /@./.test(email) && !host.customerRights.mayManage;
}

function BillingContact({ editor }: Props) {
  const { form, settings, change } = editor;
  const { contacts } = settings;
  const choose = (contactId: number | undefined, contactEmail = '') =>
    change({ contactId: contactId ?? null, contactEmail });
  return (
    <>
      {contacts.length > 0 && (
        <SelectField
          label="Billing contact"
          options={[
            { value: '', label: 'No contact' },
            ...contacts.map(({ id, name, email }) => ({
              value: String(id),
              label: email ? `${name} <${email}>` : name,
            })),
          ]}
          value={String(form.contactId ?? '')}
          onChange={(value) => {
            const contact = contacts.find(({ id }) => String(id) === value);
            choose(contact?.id, contact?.email);
          }}
        />
      )}
      <TextField
        label="Billing contact email"
        hint="Reminders are sent to this address."
        error={
          lacksContactRight(editor)
            ? 'This address isn’t on file. An administrator, or a colleague who manages customers, can add it. The field may stay empty.'
            : undefined
        }
        type="email"
        autoComplete="off"
        placeholder="billing@example.com"
        value={form.contactEmail}
        onChange={({ target }) => choose(contactWithEmail(contacts, target.value)?.id, target.value)}
      />
    </>
  );
}

/** Why the box of a payment link can't be ticked. */
function whyLinkIsFixed({ areOptionsLoaded, areLinksKept }: EditorSettings) {
  if (!areOptionsLoaded) return 'Loading payment options…';
  if (areLinksKept) return 'The connection to a provider could not be checked. Its link stays as it is.';
  return 'A link stays off until that provider is connected under Data Integrations.';
}

export function PaymentLinks({ editor: { form, settings, busy, change } }: Props) {
  const { linksOf, hasStripe, hasQuickBooks } = settings;
  const links = linksOf(form);
  return (
    <fieldset className="min-w-0">
      <legend className="mb-1.5 font-medium text-xs">Payment links</legend>
      <div className="flex gap-5">
        <Checkbox
          label="Stripe"
          checked={links.showStripeLink}
          disabled={busy || !hasStripe}
          onChange={(wantsStripe) => change({ wantsStripe })}
        />
        <Checkbox
          label="QuickBooks"
          checked={links.showQuickBooksLink}
          disabled={busy || !hasQuickBooks}
          onChange={(wantsQuickBooks) => change({ wantsQuickBooks })}
        />
      </div>
      {!(hasStripe && hasQuickBooks) && <p className="mt-1.5 text-ink-3 text-xs">{whyLinkIsFixed(settings)}</p>}
    </fieldset>
  );
}

/** Shown only when there is more than one account to choose from. */
export function AccountSelect({ editor }: Props) {
  const { accounts } = editor.settings;
  const { accountId } = editor.form;
  if (accounts.length < 2) return null;
  return (
    <div>
      <SelectField
        label="Account that receives this invoice *"
        placeholder="Choose an account"
        options={accountOptions(accounts)}
        value={String(accountId ?? '')}
        onChange={(value) => chooseReceivingAccount(editor, Number(value))}
      />
      {accountId === null && <p className="mt-1.5 text-warning text-xs">Choose an account before submitting.</p>}
    </div>
  );
}
