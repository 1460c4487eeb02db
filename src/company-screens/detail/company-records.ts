import { pluralize } from '../../lib/formats/plural';
import type { PlatformBill } from '../../state/bill';
import type { PlatformInvoice } from '../../state/invoice';
import type { PlatformWork } from '../../state/work';

/** A list of the workspace. Rows that have loaded stay during a reload and after a failure. */
export type Listed<Row> = { rows: Row[]; status: 'loading' | 'ready' | { failed: string; onRetry: () => void } };

/** The records from which a company's page picks its own, and what the person may do with them. */
export type CompanyRecords = {
  works: Listed<PlatformWork>;
  invoices: Listed<PlatformInvoice>;
  bills: Listed<PlatformBill>;
  purchaseOrders: { id: string; number: string }[];
  rights: Record<'viewInvoices' | 'viewBills' | 'manageBills' | 'assignRoles', boolean>;
};

/** The company's own projects. A project that is only linked has the contracts of another client. */
export const ownWorks = (companyId: string, { works }: CompanyRecords) =>
  works.rows.filter((work) => work.companyId === companyId);

const only = <Row>(list: Listed<Row>, isWanted: (row: Row) => boolean) => ({
  ...list,
  rows: list.rows.filter(isWanted),
});

export const recordsOf = (id: string, all: CompanyRecords): CompanyRecords => ({
  ...all,
  works: only(all.works, ({ companyId, companies = [] }) =>
    [companyId, ...companies.map((one) => one.id)].includes(id),
  ),
  invoices: only(all.invoices, ({ companyId }) => companyId === id),
  bills: only(all.bills, ({ supplierId }) => supplierId === id),
});

const andList = new Intl.ListFormat('en-US');

/** What the server deletes together with a company, as a sentence. Empty if that is nothing. */
export function lossWith(id: string, all: CompanyRecords) {
  const { works, invoices, bills, rights } = recordsOf(id, all);
  const isKnown =
    rights.viewInvoices && rights.viewBills && [works, invoices, bills].every(({ status }) => status === 'ready');
  const counted = [
    [ownWorks(id, all).length, 'project'],
    [invoices.rows.length, 'invoice'],
    [bills.rows.length, 'bill'],
  ] as const;
  const parts = isKnown
    ? counted.flatMap(([count, noun]) => (count > 0 ? pluralize(count, noun) : []))
    : counted.map(([, noun]) => `${noun}s`);
  const hasMoney = !isKnown || invoices.rows.length + bills.rows.length > 0;
  return parts.length > 0 ? `This also deletes its ${andList.format(parts)}${hasMoney ? ', paid or not' : ''}.` : '';
}
