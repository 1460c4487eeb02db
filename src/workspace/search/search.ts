/*
 * Turns a typed text into at most twelve results, each with the step that opens its record.
 * `searchWorkspace` filters the four kinds of record that the state shows, brings them into one
 * shape and passes the groups to `shareOut`, which drops what exceeds the limit and keeps the
 * order of the groups.
 */
import { companyTypeLabel } from '../../companies/company-rules';
import { matchesQuery } from '../../kit/matches-query';
import { isoDay } from '../../lib/formats/due';
import { joinParts } from '../../lib/formats/names';
import { localToday } from '../../lib/formats/now';
import type { PlatformInvoice } from '../../state/invoice';
import { canSeeShared } from '../../state/sharing';
import { isUnpaid } from '../../state/unpaid';
import { workPartyLabel } from '../../state/work-updates';
import { stageLabel } from '../../work/work-labels';
import { billsShown, companiesShown, invoicesShown, viewer, worksShown } from '../lists/shown';
import { openBill, openCompany, openInvoice, openWork, type Step } from '../place/steps';
import type { State } from '../state';

export type SearchResult = {
  /**
   * Prefixed with the kind, because a project and a company can have the same number, and the
   * overlay uses this id as key and as mark.
   */
  id: string;
  type: 'Project' | 'Company' | 'Invoice' | 'Bill';
  label: string;
  /** The result's second line. */
  sub: string;
  to: Step;
};

const MOST = 12;

/** The server keeps an overdue invoice in the status "sent", so the due date has to be checked here. */
function isOverdue(invoice: PlatformInvoice): boolean {
  // ISO days sort as text in the order of time. An invoice due today is not overdue yet, and one
  // without a readable day is judged by its status.
  const day = isoDay(invoice.dueDate);
  return invoice.status === 'Overdue' || (day !== undefined && day < localToday() && isUnpaid(invoice));
}

/** Takes from each group in turn, so that the projects of a client don't hide the client itself. */
function shareOut(groups: SearchResult[][]) {
  // Pairs each result with its index in its group and sorts by that index; the sort is stable, so
  // equal indexes keep the order of the groups. With 12 projects and 1 company, the company comes
  // second and the project at index 11 drops out.
  const inTurn = groups.flatMap((group) => [...group.entries()]).sort(([a], [b]) => a - b);
  const taken = new Set(inTurn.slice(0, MOST).map(([, result]) => result));
  return groups.flat().filter((result) => taken.has(result));
}

/** The records that match a text: projects first, then companies, invoices and bills. */
export function searchWorkspace(state: State, text: string): SearchResult[] {
  if (!text.trim()) return [];
  const has = (...texts: string[]) => matchesQuery(text, ...texts);

  const works = worksShown(state)
    .filter((work) => has(work.name, workPartyLabel(work), work.nextAction))
    .map((work): SearchResult => {
      const sub = joinParts([workPartyLabel(work), stageLabel(work.stage)]);
      return { id: `work-${work.id}`, type: 'Project', label: work.name, sub, to: openWork(work.id) };
    });
  const companies = companiesShown(state)
    .filter((company) => has(company.name, company.industry) && (state.server || canSeeShared(company, viewer(state))))
    .map(({ id, name, type }): SearchResult => {
      // A company of type `both` opens among the clients. `openCompany` leaves `companyType`
      // alone, so it is set here.
      const companyType = type === 'supplier' ? 'vendors' : 'clients';
      const to = { ...openCompany(id), companyType } satisfies Step;
      return { id: `company-${id}`, type: 'Company', label: name, sub: companyTypeLabel(type), to };
    });
  // The second test is the reverse of `has`: it looks for the word "unpaid" in the typed text, and
  // then lets overdue invoices of any company through.
  const invoices = invoicesShown(state)
    .filter(
      (invoice) => has(invoice.number, invoice.companyName) || (matchesQuery('unpaid', text) && isOverdue(invoice)),
    )
    .map(({ id, number, companyName, status }): SearchResult => {
      const sub = joinParts([companyName, status]);
      return { id: `invoice-${id}`, type: 'Invoice', label: number || 'Draft', sub, to: openInvoice(id) };
    });
  const bills = billsShown(state)
    .filter(({ number, supplierName }) => has(number, supplierName))
    .map(({ id, number, supplierName, status }): SearchResult => {
      const sub = joinParts([supplierName, status]);
      return { id: `bill-${id}`, type: 'Bill', label: number, sub, to: openBill(id) };
    });
  return shareOut([works, companies, invoices, bills]);
}
