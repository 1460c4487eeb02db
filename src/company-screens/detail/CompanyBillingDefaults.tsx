import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { patchCompany } from '../../companies/company-api';
import { toPlatformCompany } from '../../companies/company-list';
import { isClient } from '../../companies/company-rules';
import { SecondaryButton } from '../../kit/Button';
import { AppSelect } from '../../kit/fields/AppSelect';
import { FormError } from '../../kit/fields/Field';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useSaving } from '../../kit/use-saving';
import type { PlatformCompany } from '../../state/company';
import { currencyOptions, termOptions } from '../select-options';
import { SavedMark } from '../vendor/widget-parts';

type CompanyBillingDefaultsProps = Pick<PlatformCompany, 'type' | 'paymentTerms' | 'currency'> & {
  companyId: number;
  canManage: boolean;
  onSaved: (company: PlatformCompany) => void;
};

/** Until something is chosen for a client, its invoices follow their template. */
const UNCHOSEN = 'As in the template';

/** A company's payment terms and currency. Key it by the company. */
export function CompanyBillingDefaults({ companyId, canManage, onSaved, ...company }: CompanyBillingDefaultsProps) {
  const { getToken } = useAuth();
  const stored = {
    payment_terms: company.paymentTerms?.trim() || (isClient(company) ? '' : 'Net 30'),
    currency: company.currency?.trim() || (isClient(company) ? '' : 'USD'),
  };
  const [edits, setEdits] = useState<Partial<typeof stored>>({});
  const [isSaved, setSaved] = useState(false);
  const { busy, error, save } = useSaving({ onDone: () => setSaved(true) });
  const controls = useKeptFocus<HTMLDivElement>(busy);
  const chosen = { ...stored, ...edits };
  const hasChanges = chosen.payment_terms !== stored.payment_terms || chosen.currency !== stored.currency;

  function edit(changes: typeof edits) {
    setEdits({ ...edits, ...changes });
    setSaved(false);
  }
  const select = (field: keyof typeof stored) => ({
    placeholder: UNCHOSEN,
    value: chosen[field],
    disabled: !canManage || busy,
    onChange: (value: string) => edit({ [field]: value }),
  });
  const send = () =>
    save(async () => {
      if (!getToken) return;
      onSaved(toPlatformCompany(await patchCompany(companyId, edits, getToken)));
      setEdits({});
    });

  return (
    <section aria-label="Payment terms" className="grid grid-cols-[minmax(0,1fr)] content-start gap-1.5">
      <h3 className="font-medium text-ink-2 text-xs">Payment terms</h3>
      <div ref={controls} className="flex gap-2">
        <AppSelect
          aria-label="Terms"
          className="w-44 max-w-full"
          options={termOptions(stored.payment_terms)}
          {...select('payment_terms')}
        />
        <AppSelect
          aria-label="Currency"
          className="w-48 max-w-full"
          options={currencyOptions(stored.currency)}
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
