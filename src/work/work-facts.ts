import type { PlatformInvoice } from '../state/invoice';
import type { PlatformWork } from '../state/work';

export type Client = { id: string; name: string; currency?: string };

/** The currency in which a client's projects are billed. It is undefined for dollars, which are the default. */
export const currencyOf = (clientId: string, clients: Client[]) => clients.find(({ id }) => id === clientId)?.currency;

/** Whether an invoice still counts for its work. */
export const isInForce = ({ status }: Pick<PlatformInvoice, 'status'>) => status !== 'Void' && status !== 'Closed';

/** The currency of a work's amount: once it has been billed, that of its newest invoice, whatever its client's is now. */
export function amountCurrency(work: PlatformWork, invoicesOfIt: PlatformInvoice[], clients: Client[]) {
  const [newest] = invoicesOfIt.filter(isInForce).sort((a, b) => (b.createdAt ?? '').localeCompare(a.createdAt ?? ''));
  return newest ? newest.currency : currencyOf(work.companyId, clients);
}

/** A work's end date, or an empty text. A work without one holds a dash. */
export const endDateOf = ({ dueDate }: Pick<PlatformWork, 'dueDate'>) => (dueDate === '—' ? '' : dueDate);

export const planApproverId = ({ payment }: PlatformWork) =>
  payment?.kind === 'items' ? payment.approverUserId : undefined;

/**
 * Who approves a payment that bills on confirmation: whoever its invoice waits for, or else the plan's approver, or the
 * work's owner. A changed plan leaves its invoices as they were.
 */
export function approverNameOf(
  work: PlatformWork,
  members: { id: string; name: string }[],
  invoice?: Pick<PlatformInvoice, 'approverUserId'>,
) {
  const approverId = invoice?.approverUserId ?? planApproverId(work) ?? work.ownerUserId;
  return members.find(({ id }) => id === approverId)?.name ?? work.owner;
}

/** A work's invoices. An invoice without a work belongs to it when its notes name this work and can mean no other. */
export function invoicesOfWork(work: PlatformWork, invoices: PlatformInvoice[], works: PlatformWork[]) {
  const isUnique =
    works.filter(({ companyId, name }) => companyId === work.companyId && name === work.name).length === 1;
  const origin = `From ${work.name}`;
  return invoices.filter(({ workId, companyId, notes = '' }) => {
    if (workId) return workId === work.id;
    const isNamed = notes.trim() === origin || notes.trim().startsWith(`${origin} — `);
    return isUnique && companyId === work.companyId && isNamed;
  });
}
