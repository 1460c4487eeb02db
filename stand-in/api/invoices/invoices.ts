import type { InvoiceRecord } from '../../../src/invoices/invoice-record.ts';
import { contactOf, type Invoice, nameOf, sumOf } from '../../data/business.ts';
import { approversLeft, mayDecide } from '../../data/decisions.ts';
import { totalsOf } from '../../data/invoice-totals.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { records } from '../../routing/records.ts';

export const {
  routes: invoices,
  find: findInvoice,
  listed: listedInvoices,
  answer: invoiceAnswer,
} = records<Invoice, InvoiceRecord>({
  path: '/invoices',
  noun: 'invoice',
  all: ({ invoices }) => invoices,
  see: 'view_invoices',
  manage: 'manage_invoices',
  ownerField: 'created_by_user_id',
  // An issued invoice must be voided before it can be deleted.
  canDelete: (_, { issued_at, status }) => !issued_at || status === 'voided',
  isAskedFor: ({ status, company_id }, row) =>
    (!status || row.status === status) && (!company_id || row.company_id === Number(company_id)),
  show(c, invoice) {
    const { owners, guests, visibility, approvedBy, creator, ...row } = invoice;
    const [owner] = owners;
    const business = businessOf(c.var.organization);
    const contact =
      row.contact_id === undefined
        ? contactOf(business, row.company_id)
        : business.contacts.find(({ id }) => id === row.contact_id);
    const totals = totalsOf(row);
    const open = row.status === 'voided' ? 0 : totals.total - sumOf(row.payments.filter(({ confirmed }) => confirmed));
    const left = row.status === 'in_review' ? approversLeft(business, c.var.organization, invoice) : [];
    return {
      ...row,
      // A server may send null for an empty text.
      lines: row.lines.map((line) => ({ ...line, sku: line.sku || null })),
      company_name: nameOf(business.companies, row.company_id),
      work_name: nameOf(business.works, row.work_id),
      contact_id: contact?.id,
      contact_name: contact?.name,
      contact_email: contact?.email,
      owner_name: owner?.name,
      creator_name: (creator ?? owner)?.name,
      ...totals,
      balance: open,
      stripe_accounts: business.stripeAccounts,
      approval_steps: [
        ...approvedBy.map(({ name }) => ({ approver_name: name, status: 'approved' })),
        ...left.map(({ name }) => ({ approver_name: name, status: 'pending' })),
      ],
      milestone_approver_user_id: row.billing_event_bill_when === 'confirm' ? owner?.id : null,
      can_decide: mayDecide({ waitsFor: left, isForAny: !business.chains.invoice.enabled }, c.var.person),
    };
  },
});
