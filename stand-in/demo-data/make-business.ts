/*
 * Builds an organization's records by letting a chain of step functions fill one shared Business.
 * The companies and works come first, because the records they return under fixed keys are what
 * later steps use to look up ids. Invoices and bills come before comments and notices, which
 * search for them and throw if one is missing. Settings and reports that need no step of their own
 * follow at the end, when the invoices they select from exist.
 */
import { type Business, newBusiness } from '../data/business.ts';
import { kept } from '../data/kept.ts';
import type { Organization } from '../data/people.ts';
import { layoutHeaded } from '../files/template-reading.ts';
import { moment } from './days.ts';
import { addCommentsAndNotices } from './steps/add-comments-and-notices.ts';
import { addCompanies } from './steps/add-companies.ts';
import { addDocuments } from './steps/add-documents.ts';
import { addExpenses } from './steps/add-expenses.ts';
import { addInvoices } from './steps/add-invoices.ts';
import { addBills, addPurchases } from './steps/add-payables.ts';
import { addReview } from './steps/add-review.ts';
import { addSchedules } from './steps/add-schedules.ts';
import { addSignatures } from './steps/add-signatures.ts';
import { addWorks } from './steps/add-works.ts';
import { type Team, teamOf } from './team.ts';

/** An organization's records: demo data if it is established, otherwise only a default template. */
export const businessOf = kept((organization: Organization): Business => {
  const business = newBusiness(organization);
  if (organization.established) addDemoData(business, teamOf(organization), organization);
  else business.templates.push({ id: business.nextId(), name: 'Standard invoice', is_default: true });
  return business;
});

function addDemoData(business: Business, team: Team, { id, name }: Organization) {
  const companies = addCompanies(business, team);
  const works = addWorks(business, team, companies);
  addInvoices(business, team, companies, works);
  addPurchases(business, team, companies, works);
  addBills(business, team, companies, works, id);
  addCommentsAndNotices(business, team, companies, works);
  addDocuments(business, team, companies, works, name);
  addSignatures(business, team, id, name);
  addReview(business, team, id);
  addSchedules(business, team, works);
  addExpenses(business, team);

  // nextId is called apart from business, so it has to work without `this`.
  const { nextId, chains } = business;
  // Both chains hold this same object, so changing the founder's step in one changes it in the
  // other.
  const first = { approver: team.founder, min_amount: 0 };
  chains.invoice = { enabled: true, steps: [first, { approver: team.finance, min_amount: 5000 }] };
  chains.expense_report = { enabled: true, steps: [first] };
  business.stripeAccounts.push({ id: nextId(), nickname: 'Studio checking', primary: true });
  // The overrides must follow the spread, for addInvoices has already advanced the next_number in
  // business.template by now.
  business.templates.push(
    { id: nextId(), name: 'Standard invoice', is_default: true },
    {
      id: nextId(),
      name: 'Monthly care',
      is_default: false,
      settings: { ...business.template, number_prefix: 'CARE-', next_number: 101, payment_terms: 'net_15' },
      paper_draft_html: layoutHeaded('Monthly care'),
    },
  );
  // The reports hold the invoice objects themselves: a later payment shows on the invoice but
  // doesn't move it to the other report.
  const withStatus = (...wanted: string[]) => business.invoices.filter(({ status }) => wanted.includes(status));
  const open = withStatus('issued', 'sent', 'partially_paid');
  const paid = withStatus('paid');
  business.statusReports.push(
    { id: nextId(), filename: 'open-invoices.pdf', created_at: moment(-1), format: 'pdf', invoices: open },
    { id: nextId(), filename: 'paid-invoices.pdf', created_at: moment(-4), format: 'pdf', invoices: paid },
  );
  // `??=` keeps a time that is already there. The offsets are in days, so -0.1 is 2.4 hours ago.
  team.admin.seenAt ??= moment(-0.1);
  team.finance.seenAt ??= moment(-0.03);
  team.business.seenAt ??= moment(-1.2);
  team.vendor.seenAt ??= moment(-6);
}
