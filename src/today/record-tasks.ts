import { OPEN_BILL_STATUSES } from '../bills/bill-rules';
import { invoiceDisplayTitle } from '../invoices/invoice-rules';
import { dueInLabel, dueTone } from '../lib/formats/due';
import { pluralize } from '../lib/formats/plural';
import type { PlatformInvoice } from '../state/invoice';
import { paymentTermsOffsetFromLabel } from '../state/payment-terms';
import { OPEN_INVOICE_STATUSES } from '../state/unpaid';
import { isAboutInvoice } from './approval-tasks';
import type { Feed } from './feed';
import type { TaskItem } from './tasks';

const isSoon = (days?: number) => days !== undefined && days <= 14;

/**
 * The days until a draft would be due, had it gone out on the day it was made. It counts for drafts that are dated when
 * they are sent, except those of a billing plan, which wait for their own day.
 */
function daysIfSentWhenMade(
  { createdAt, paymentTerms, billingScheduleId }: PlatformInvoice,
  daysSince: Feed['daysSince'],
) {
  const age = daysSince(createdAt);
  if (age === undefined || billingScheduleId) return undefined;
  return paymentTermsOffsetFromLabel(paymentTerms) - age;
}

/** An approved invoice can be sent at once; a draft only when its date is near. */
const canSend = ({ status, waitsForApproval }: PlatformInvoice, soon: boolean) =>
  status === 'Approved' || ((status === 'Draft' || status === 'Scheduled') && !waitsForApproval && soon);

export function invoiceTasks({ invoices, approvals, isMine, daysTo, daysSince, isInactive }: Feed): TaskItem[] {
  // Invoices with a pending approval show as that approval instead.
  const undecided = new Set(
    approvals.filter((one) => one.status === 'pending' && isAboutInvoice(one)).map(({ objectId }) => objectId),
  );
  return invoices.flatMap((invoice): TaskItem[] => {
    const { id, number, companyId, companyName, ownerUserId, status, dueDate } = invoice;
    if (undecided.has(id) || !isMine(ownerUserId) || isInactive(companyName, companyId)) return [];
    const days = daysTo(dueDate);
    const isReady = canSend(invoice, isSoon(days ?? daysIfSentWhenMade(invoice, daysSince)));
    if (!isReady && !(status && OPEN_INVOICE_STATUSES.includes(status) && isSoon(days))) return [];
    return [
      {
        id: `invoice-${id}`,
        title: invoiceDisplayTitle(invoice, number),
        party: companyName,
        detail: isReady ? 'Send invoice' : 'Waiting on payment',
        when: days === undefined ? 'Ready' : dueInLabel(days),
        tone: dueTone(days),
        lane: isReady ? 'send' : 'waiting',
        sort: days ?? 20,
        target: { kind: 'invoice', id },
      },
    ];
  });
}

const NOTHING_TO_PAY = ['Paid', 'Pending', 'Payment Processing', 'Voided'];

/** Tasks for every bill that the person has to pay or check, whatever its due date. */
export const billTasks = ({ bills, viewerId, isMine, isVendor, hasLeft, daysTo, isInactive }: Feed): TaskItem[] =>
  bills.flatMap((bill): TaskItem[] => {
    const { id, number, status, supplierId, supplierName, ownerUserId, approverUserId, dueDate } = bill;
    const isWithChecker = approverUserId && status && OPEN_BILL_STATUSES.includes(status);
    const mustCheck = isWithChecker && (approverUserId === viewerId || hasLeft(approverUserId));
    // A vendor who signs in owns the bills they send. Only the others can pay them.
    const isForAll = isVendor(ownerUserId) && !isWithChecker;
    if ((status && NOTHING_TO_PAY.includes(status)) || isInactive(supplierName, supplierId)) return [];
    if (!isMine(ownerUserId) && !mustCheck && !isForAll) return [];
    const days = daysTo(dueDate);
    return [
      {
        id: `bill-${id}`,
        title: number || 'Bill',
        party: supplierName,
        detail: 'Pay bill',
        when: days !== undefined && days <= 14 ? dueInLabel(days) : 'Pay',
        tone: days !== undefined && days < 0 ? 'danger' : isSoon(days) ? 'warning' : 'neutral',
        lane: 'payment',
        sort: days ?? 25,
        target: { kind: 'bill', id },
      },
    ];
  });

/**
 * This month's reminder day, or next month's once this month's reminder has gone out. Before the first reminder it is the
 * next day that comes: a vendor who was added today would be overdue otherwise.
 */
function reminderDay(today: string, dayOfMonth: number | null, lastSentOn: string | null): string {
  const [year = 0, month = 0, date = 0] = today.split('-').map(Number);
  const day = dayOfMonth || 1;
  const isOver = lastSentOn ? lastSentOn.slice(0, 7) >= today.slice(0, 7) : day < date;
  return new Date(Date.UTC(year, month - (isOver ? 0 : 1), day)).toISOString();
}

export const reminderTasks = ({ billReminders, today, daysTo, isInactive }: Feed): TaskItem[] =>
  billReminders.flatMap(({ companyId, companyName, dayOfMonth, lastSentOn }): TaskItem[] => {
    const days = daysTo(reminderDay(today, dayOfMonth, lastSentOn));
    if (days === undefined || days > 14 || isInactive(companyName, companyId)) return [];
    return [
      {
        id: `vendor-bill-${companyId}`,
        title: companyName,
        party: companyName,
        detail: 'Ask them to send their bill',
        when: dueInLabel(days),
        tone: dueTone(days),
        lane: 'send',
        sort: days,
        target: { kind: 'vendor', id: companyId },
      },
    ];
  });

function readyLabel(age: number): string {
  if (age <= 0) return 'Ready today';
  return age === 1 ? 'Ready yesterday' : `Ready ${age} days ago`;
}

export const reportTasks = ({ statusReports, daysSince }: Feed): TaskItem[] =>
  statusReports.map(({ id, format, invoiceCount, createdAt }) => {
    const age = daysSince(createdAt) ?? 0;
    return {
      id: `invoice-report-${id}`,
      title: 'Invoice status report',
      detail: `${format === 'pdf' ? 'PDF' : 'Excel'} · ${pluralize(invoiceCount, 'invoice')}`,
      when: readyLabel(age),
      tone: age >= 3 ? 'warning' : 'neutral',
      lane: 'approval',
      sort: age,
      target: { kind: 'invoice_report', id },
    };
  });
