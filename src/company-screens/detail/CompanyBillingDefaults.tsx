/*
 * Shows a company's payment terms and currency as two selects and saves what the person changes in
 * them. The stored settings pass through `formOf` into the form that is shown. A choice puts an
 * edited copy beside the form it started from, and the difference between the two decides whether
 * "Save" appears and what is sent. After a save the edit is dropped, so that the props show
 * through again, and the saved fields are kept to count the draft invoices that still differ from
 * them.
 */
import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { getCompany, patchCompany } from '../../companies/company-api';
import { toPlatformCompany } from '../../companies/company-list';
import { isClient } from '../../companies/company-rules';
import { SecondaryButton } from '../../kit/Button';
import { AppSelect } from '../../kit/fields/AppSelect';
import { FormError } from '../../kit/fields/Field';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useSaving } from '../../kit/use-saving';
import { joinParts } from '../../lib/formats/names';
import { pluralize } from '../../lib/formats/plural';
import { editsOf, isEqual } from '../../lib/is-equal';
import { saveOver } from '../../lib/requests/same-record';
import type { PlatformCompany } from '../../state/company';
import type { PlatformInvoice } from '../../state/invoice';
import { currencyOptions, termOptions } from '../select-options';
import { SavedMark } from '../vendor/widget-parts';

type Given = Pick<PlatformCompany, 'type' | 'paymentTerms' | 'currency'>;
type CompanyBillingDefaultsProps = Given & {
  companyId: number;
  /** The company's invoices, as a client. */
  invoices: PlatformInvoice[];
  canManage: boolean;
  onSaved: (company: PlatformCompany) => void;
};

/** Until something is chosen for a client, its invoices follow their template. */
const UNCHOSEN = 'As in the template';

/**
 * Blank or whitespace-only settings count as unset. For a client they become '', so the select
 * falls back to its placeholder; for other companies they become the defaults. A vendor with terms
 * '  ' and no currency gives 'Net 30' and 'USD', while a client with the same values gives ''
 * twice.
 */
const formOf = (company: Given) => ({
  payment_terms: company.paymentTerms?.trim() || (isClient(company) ? '' : 'Net 30'),
  currency: company.currency?.trim() || (isClient(company) ? '' : 'USD'),
});
type Form = ReturnType<typeof formOf>;

/** A company's payment terms and currency. Key it by the company. */
export function CompanyBillingDefaults(props: CompanyBillingDefaultsProps) {
  const { companyId, invoices, canManage, onSaved, ...company } = props;
  const { getToken } = useAuth();
  /** Until the person chooses something, the stored settings show, which a colleague may change. */
  const [edited, setEdited] = useState<Record<'form' | 'shown', Form>>();
  // Once there is an edit, the baseline stays as it was when editing began, even if new props
  // arrive. Reading the props here instead would make a colleague's change look like one that this
  // person had typed.
  const shown = edited?.shown ?? formOf(company);
  const form = edited?.form ?? shown;
  /** What the person has just changed. */
  const [saved, setSaved] = useState<Partial<Form>>();
  const { busy, error, save } = useSaving();
  const controls = useKeptFocus<HTMLDivElement>(busy);
  // A default filled in by `formOf` is part of both sides, so an untouched form has no changes.
  // Choosing another value and then the first one again also hides "Save".
  const hasChanges = !isEqual(form, shown);

  const select = (field: keyof Form) => ({
    placeholder: UNCHOSEN,
    value: form[field],
    disabled: !canManage || busy,
    onChange(value: string) {
      // The current baseline is stored with the first choice and carried along by later ones.
      // Clearing `saved` removes the mark and the draft warning of the previous save.
      setEdited({ form: { ...form, [field]: value }, shown });
      setSaved(undefined);
    },
  });
  const send = () =>
    save(async () => {
      // Without a token nothing is sent, and the edit stays in place.
      if (!getToken) return;
      const answer = await saveOver({
        shown,
        typed: form,
        what: 'this company',
        // The fresh company goes through `formOf` too, so that its blanks get the same defaults as
        // the shown and typed forms and don't count as differences.
        read: async () => formOf(toPlatformCompany(await getCompany(companyId, getToken))),
        send: (merged, stored) => patchCompany(companyId, editsOf(merged, stored), getToken),
        // Replaces the edit and its baseline together, so that `hasChanges` compares the merged
        // form with the stored one it was merged into.
        show: (merged, stored) => setEdited({ form: merged, shown: stored }),
      });
      // The parent gets the new company before the edit is cleared, because from then on the
      // selects read the props again.
      onSaved(toPlatformCompany(answer));
      setEdited(undefined);
      // `form` and `shown` are still the values of the render in which "Save" was pressed, so
      // clearing the edit above doesn't empty this difference.
      setSaved(editsOf(form, shown));
    });

  return (
    <section aria-label="Payment terms" className="grid grid-cols-[minmax(0,1fr)] content-start gap-1.5">
      <h3 className="font-medium text-ink-2 text-xs">Payment terms</h3>
      <div ref={controls} className="flex gap-2">
        <AppSelect
          aria-label="Terms"
          className="w-44 max-w-full"
          options={termOptions(shown.payment_terms)}
          {...select('payment_terms')}
        />
        <AppSelect
          aria-label="Currency"
          className="w-48 max-w-full"
          options={currencyOptions(shown.currency)}
          {...select('currency')}
        />
        {canManage && hasChanges && (
          <SecondaryButton className="h-9" busy={busy} onClick={send}>
            Save
          </SecondaryButton>
        )}
      </div>
      {isClient(company) && (shown.payment_terms === 'Net 30' || shown.currency === 'USD') && (
        <p className="text-ink-3 text-xs">
          A billing plan uses these. A new invoice goes by its template in place of Net 30, and in place of USD until
          the client has been billed in dollars.
        </p>
      )}
      {saved && !hasChanges && (
        <>
          <SavedMark />
          <OtherDrafts chosen={saved} invoices={invoices} />
        </>
      )}
      <FormError>{error}</FormError>
    </section>
  );
}

/** The drafts that were made before keep their currency and terms, and would be sent with them. */
function OtherDrafts({ chosen, invoices }: { chosen: Partial<Form>; invoices: PlatformInvoice[] }) {
  const drafts = invoices.filter(({ status }) => status === 'Draft');
  // A field that wasn't part of the save is undefined in `chosen` and counts no drafts. If just
  // the currency was changed to EUR, with one draft in EUR and two in USD, `inCurrency` is 2 and
  // `onTerms` is 0.
  const inCurrency = drafts.filter(({ currency }) => chosen.currency && currency !== chosen.currency).length;
  const onTerms = drafts.filter(
    ({ paymentTerms }) => chosen.payment_terms && paymentTerms !== chosen.payment_terms,
  ).length;
  const found = joinParts([
    inCurrency > 0 ? `${pluralize(inCurrency, 'draft')} in another currency` : '',
    onTerms > 0 ? `${pluralize(onTerms, 'draft')} with other terms` : '',
  ]);
  return (
    found && (
      <p role="alert" className="text-warning text-xs">
        Correct before sending: {found}
      </p>
    )
  );
}
