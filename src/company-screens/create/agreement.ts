import { paymentPlanFromProposedInvoices } from '../../contracts/proposed-plan';
import { oneTimeFeeTotal } from '../../work/plan/payment-plan';
import type { NewCompanyInput } from './company-input';

function kindOf(docKind?: string) {
  if (docKind === 'sow') return 'SOW';
  return docKind === 'contract' ? 'Contract' : 'Agreement';
}

/** The project that a new client's contract or billing plan becomes. A vendor gets none. */
export function agreementOf({ name, type, contract, invoices, description }: NewCompanyInput) {
  const payment = invoices?.length ? paymentPlanFromProposedInvoices(invoices) : undefined;
  if (type === 'supplier' || !(contract || payment)) return;
  return {
    name: `${name} ${kindOf(contract?.docKind)}`,
    description: contract?.text.slice(0, 200) || description || '',
    value: payment ? oneTimeFeeTotal(payment) : 0,
    payment,
  };
}
export type Agreement = NonNullable<ReturnType<typeof agreementOf>>;
