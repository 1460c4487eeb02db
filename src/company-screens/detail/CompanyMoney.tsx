/*
 * Shows the money side of a company: billing defaults for live companies, invoices for a client
 * and bills for a vendor. `invoiceRow` and `billRow` turn the records into one common row shape,
 * which `RecordRows` draws. The user's rights choose the text for an empty list and whether a
 * pending bill can be requested again.
 */
import type { ReactNode } from 'react';
import { billStatusTone } from '../../bills/BillStatusPill';
import { isClient, isVendor } from '../../companies/company-rules';
import type { PillTone } from '../../kit/StatusPill';
import { formatDate } from '../../lib/formats/dates';
import { formatMoneyExact } from '../../lib/formats/money';
import { joinParts } from '../../lib/formats/names';
import type { PlatformBill } from '../../state/bill';
import type { PlatformCompany } from '../../state/company';
import { formatWholeInvoiceMoney } from '../../state/currencies';
import { isLiveId, isPendingId, liveNumber, pendingNumber } from '../../state/ids';
import type { PlatformInvoice } from '../../state/invoice';
import { leftToPay } from '../../state/left-to-pay';
import type { CompanyActions } from '../company-actions';
import { ResendBillRequestButton } from '../vendor/ResendBillRequestButton';
import { VendorMonthlyBillSchedule } from '../vendor/VendorMonthlyBillSchedule';
import { CompanyBillingDefaults } from './CompanyBillingDefaults';
import type { CompanyRecords } from './company-records';
import { RecordRows } from './RecordRows';

type Tones = [PillTone, string[]][];
/**
 * Pairs a tone with the statuses that take it. The first match wins, so a status should stand in
 * one list.
 */
const INVOICE_TONES: Tones = [
  ['danger', ['Overdue', 'Rejected']],
  ['warning', ['Due Soon', 'Needs Invoice', 'Changes requested', 'In review']],
  ['success', ['Paid', 'Approved']],
  ['neutral', ['Void', 'Closed', 'Draft']],
  ['info', ['Scheduled']],
];
/**
 * A missing status becomes '' and matches no list, which gives undefined. The caller chooses the
 * fallback: 'Due Soon' gives 'warning', while a status that isn't listed ends up as 'accent' in
 * `invoiceRow`.
 */
const toneOf = (tones: Tones, status = '') => tones.find(([, statuses]) => statuses.includes(status))?.[0];

/**
 * An invoice without a number is titled 'Draft' whatever its status is. The detail puts what is
 * left to pay before the due date and the terms.
 */
function invoiceRow(invoice: PlatformInvoice) {
  const { number, dueDate, paymentTerms, amount, currency, status } = invoice;
  return {
    title: number || 'Draft',
    detail: joinParts([leftToPay(invoice), `Due ${formatDate(dueDate)}`, paymentTerms]),
    amount: formatWholeInvoiceMoney(amount, currency),
    status,
    tone: toneOf(INVOICE_TONES, status) ?? 'accent',
  };
}

/**
 * Needs the whole of the company's records, because a bill holds just the id of its purchase order
 * and the rights decide on the resend button.
 */
function billRow(bill: PlatformBill, { purchaseOrders, rights }: CompanyRecords) {
  const { id, number, status } = bill;
  const row = { title: number, status, tone: billStatusTone(status) };
  // A pending bill stands for a request that the vendor hasn't answered, so it shows a dash for
  // the amount and no due date. The resend button needs the right to manage bills and a pending
  // id, since the request number is read from that id; otherwise `action` is false and draws
  // nothing.
  if (status === 'Pending') {
    const action = rights.manageBills && isPendingId(id) && (
      <ResendBillRequestButton requestId={pendingNumber(id)} expired={bill.requestExpired} />
    );
    return { ...row, detail: bill.description || 'Waiting for the vendor', amount: '—', action };
  }
  // If the order isn't among the loaded ones, its number is undefined and the detail is left with
  // the due date.
  const order = purchaseOrders.find((one) => one.id === bill.relatedPo);
  const detail = joinParts([`Due ${formatDate(bill.dueDate)}`, order?.number]);
  return { ...row, detail, amount: formatMoneyExact(bill.amount) };
}

type CompanyMoneyProps = {
  company: PlatformCompany;
  records: CompanyRecords;
  canManage: boolean;
  actions: CompanyActions;
};

/** A company's billing settings, a client's invoices and a vendor's bills. */
export function CompanyMoney({ company, records, canManage, actions }: CompanyMoneyProps) {
  const { id, type, paymentTerms, currency } = company;
  // The rights keep two empty lists apart: one that has no records yet, and one that the person's
  // role may not see.
  const { rights } = records;
  const companyId = liveNumber(id);
  return (
    <div className="divide-y divide-line">
      {isLiveId(id) && (
        <div className="grid @2xl:grid-cols-2 grid-cols-[minmax(0,1fr)] gap-x-6 gap-y-4 p-4">
          <CompanyBillingDefaults
            companyId={companyId}
            type={type}
            paymentTerms={paymentTerms}
            currency={currency}
            canManage={canManage}
            invoices={records.invoices.rows}
            onSaved={actions.onLiveCompaniesChanged}
          />
          {isVendor(company) && <VendorMonthlyBillSchedule companyId={companyId} canManage={canManage} />}
        </div>
      )}
      {isClient(company) && (
        <Group title="Invoices">
          <RecordRows
            noun="invoices"
            list={records.invoices}
            empty={rights.viewInvoices ? 'No invoices yet.' : 'Your role cannot see invoices.'}
            draw={invoiceRow}
            onOpen={actions.onOpenInvoice}
          />
        </Group>
      )}
      {isVendor(company) && (
        <Group title="Bills">
          <RecordRows
            noun="bills"
            list={records.bills}
            empty={rights.viewBills ? 'No bills yet.' : 'Your role cannot see bills.'}
            draw={(bill) => billRow(bill, records)}
            onOpen={actions.onOpenBill}
          />
        </Group>
      )}
    </div>
  );
}

const Group = ({ title, children }: { title: string; children: ReactNode }) => (
  <div>
    <h3 className="px-4 pt-3 font-medium text-ink-2 text-xs">{title}</h3>
    {children}
  </div>
);
