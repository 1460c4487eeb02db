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
import { editsOf, isEqual } from '../../lib/is-equal';
import { saveOver } from '../../lib/requests/same-record';
import type { PlatformCompany } from '../../state/company';
import { currencyOptions, termOptions } from '../select-options';
import { SavedMark } from '../vendor/widget-parts';

type Given = Pick<PlatformCompany, 'type' | 'paymentTerms' | 'currency'>;
type CompanyBillingDefaultsProps = Given & {
  companyId: number;
  canManage: boolean;
  onSaved: (company: PlatformCompany) => void;
};

/** Until something is chosen for a client, its invoices follow their template. */
const UNCHOSEN = 'As in the template';

const formOf = (company: Given) => ({
  payment_terms: company.paymentTerms?.trim() || (isClient(company) ? '' : 'Net 30'),
  currency: company.currency?.trim() || (isClient(company) ? '' : 'USD'),
});
type Form = ReturnType<typeof formOf>;

/** A company's payment terms and currency. Key it by the company. */
export function CompanyBillingDefaults({ companyId, canManage, onSaved, ...company }: CompanyBillingDefaultsProps) {
  const { getToken } = useAuth();
  /** Until the person chooses something, the stored settings show, which a colleague may change. */
  const [edited, setEdited] = useState<Record<'form' | 'shown', Form>>();
  const shown = edited?.shown ?? formOf(company);
  const form = edited?.form ?? shown;
  const [isSaved, setSaved] = useState(false);
  const { busy, error, save } = useSaving({ onDone: () => setSaved(true) });
  const controls = useKeptFocus<HTMLDivElement>(busy);
  const hasChanges = !isEqual(form, shown);

  const select = (field: keyof Form) => ({
    placeholder: UNCHOSEN,
    value: form[field],
    disabled: !canManage || busy,
    onChange(value: string) {
      setEdited({ form: { ...form, [field]: value }, shown });
      setSaved(false);
    },
  });
  const send = () =>
    save(async () => {
      if (!getToken) return;
      const saved = await saveOver({
        ...{ shown, typed: form, what: 'this company' },
        read: async () => formOf(toPlatformCompany(await getCompany(companyId, getToken))),
        send: (merged, stored) => patchCompany(companyId, editsOf(merged, stored), getToken),
        show: (merged, stored) => setEdited({ form: merged, shown: stored }),
      });
      onSaved(toPlatformCompany(saved));
      setEdited(undefined);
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
      {isSaved && !hasChanges && <SavedMark />}
      <FormError>{error}</FormError>
    </section>
  );
}
