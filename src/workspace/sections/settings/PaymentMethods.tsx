/*
 * Shows the payment connections, worded and laid out for a vendor or for the organization. The
 * address may say that the person comes back from a payment page. That return is kept for this
 * mount, then taken out of the store and out of the address.
 */
import { useEffect, useState } from 'react';
import { SectionTitle } from '../../../kit/SectionTitle';
import { dropFromQuery } from '../../../lib/drop-from-query';
import { PaymentMethodsPanel } from '../../../settings/payments/PaymentMethodsPanel';
import { takeInvoiceDefaults } from '../../actions/templates';
import { isMember, navigationShell, personMay } from '../../person';
import { takeEntry } from '../../place/entry';
import { useHandle, useWorkspace } from '../../workspace';

export function PaymentMethods() {
  const w = useHandle();
  const isVendor = useWorkspace((state) => navigationShell(state) === 'vendor');
  const canManage = useWorkspace((state) => isMember(state) && personMay(state, 'manage_settings'));
  // Copied in the first render, because the effect below removes the entry from the store. Read
  // through useWorkspace, it would be gone from the panel after that.
  const [returnedTo] = useState(() => w.getState().entry.paymentReturn);
  // Neither a later visit to this section nor a reload may post the return again.
  useEffect(() => {
    takeEntry(w, 'paymentReturn');
    dropFromQuery('state', 'session_id');
  }, [w]);
  const subtitle = isVendor
    ? 'Bank account for bill payments, connected through Stripe.'
    : 'Each connection is set up separately in Stripe.';
  return (
    <div className="max-w-5xl space-y-4">
      <SectionTitle title="Payment methods" subtitle={subtitle} />
      <PaymentMethodsPanel
        canManage={canManage}
        onInvoiceDefaults={(record) => takeInvoiceDefaults(w, record)}
        variant={isVendor ? 'vendor' : 'org'}
        returnedTo={returnedTo}
      />
    </div>
  );
}
