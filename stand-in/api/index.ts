/*
 * Puts the whole API together as a series of gates. Hono runs middleware and routes in the order
 * of registration, so a route is guarded by just those gates that were added before it. A request
 * passes sign-in, invitation, second step and organization in turn, and each gate leaves what it
 * found, account, person, then organization, in the context for the next. Moving a mount call up
 * or down changes who can reach its routes.
 */
import { Hono } from 'hono';
import { type Env, refuse } from '../routing/answers.ts';
import { demandVerified } from '../sign-in/verification.ts';
import { me } from './account/me.ts';
import { signup, signupCompletion } from './account/signup.ts';
import { twoStep } from './account/two-step.ts';
import { approvals } from './approvals.ts';
import { billLinks } from './bills/bill-links.ts';
import { billRequests } from './bills/bill-requests.ts';
import { bills } from './bills/bills.ts';
import { attachments } from './chat/attachments.ts';
import { conversations } from './chat/conversations.ts';
import { messages } from './chat/messages.ts';
import { recordChats } from './chat/record-chats.ts';
import { search } from './chat/search.ts';
import { comments } from './comments.ts';
import { companies } from './companies/companies.ts';
import { contacts } from './companies/contacts.ts';
import { vendors } from './companies/vendors.ts';
import { gmail } from './connections/gmail.ts';
import { google } from './connections/google.ts';
import { quickBooks } from './connections/quickbooks.ts';
import { slack } from './connections/slack.ts';
import { slackLinks } from './connections/slack-links.ts';
import { stripe } from './connections/stripe.ts';
import { changelog } from './console/changelog.ts';
import { operatorsConsole } from './console/index.ts';
import { signupPhotos } from './console/signups.ts';
import { employees } from './employees.ts';
import { events } from './events.ts';
import { expensePolicy } from './expense-policy.ts';
import { expenseReports } from './expense-reports.ts';
import { downloads, storageDownloads } from './files/downloads.ts';
import { editing, officeCallback } from './files/editing.ts';
import { library } from './files/library.ts';
import { storageUploads, uploads } from './files/uploads.ts';
import { inboxScan } from './inbox/scan.ts';
import { inboxSuggestions } from './inbox/suggestions.ts';
import { invoiceApproval } from './invoices/approval.ts';
import { invoiceCollection } from './invoices/collection.ts';
import { invoiceDrafts } from './invoices/drafts.ts';
import { invoices } from './invoices/invoices.ts';
import { invoicePaper } from './invoices/paper.ts';
import { statusReports } from './invoices/status-reports.ts';
import { invoiceTemplates } from './invoices/templates.ts';
import { leave } from './leave.ts';
import { announceNotices, live, notifications } from './notifications.ts';
import { organization, organizations } from './organization.ts';
import { purchaseOrders } from './purchase-orders.ts';
import { purchaseRequests } from './purchase-requests.ts';
import { reviews } from './reviews/organization.ts';
import { reviewLinks } from './reviews/other-party.ts';
import { signatureRequests } from './signatures/sender.ts';
import { signingLinks } from './signatures/signer.ts';
import { earlyAccess } from './site/early-access.ts';
import { publicNewsletter } from './site/newsletter.ts';
import { tax } from './tax.ts';
import { approvalChains } from './team/approval-chains.ts';
import { auditLog, auditWrites } from './team/audit-log.ts';
import { invitations } from './team/invitations.ts';
import { members } from './team/members.ts';
import { roles } from './team/roles.ts';
import { billingSchedules } from './works/billing-schedules.ts';
import { contracts } from './works/contracts.ts';
import { works } from './works/works.ts';

/** The routes that are open to an organization's members. A new resource is one file and one line here. */
const RESOURCES = [
  organization,
  members,
  roles,
  invitations,
  auditLog,
  tax,
  google,
  gmail,
  inboxScan,
  inboxSuggestions,
  quickBooks,
  slack,
  stripe,
  slackLinks,
  notifications,
  approvals,
  approvalChains,
  companies,
  contacts,
  vendors,
  works,
  billingSchedules,
  invoices,
  invoiceDrafts,
  statusReports,
  invoiceApproval,
  invoiceCollection,
  invoicePaper,
  invoiceTemplates,
  bills,
  billRequests,
  expensePolicy,
  expenseReports,
  employees,
  leave,
  purchaseOrders,
  purchaseRequests,
  comments,
  uploads,
  downloads,
  library,
  signatureRequests,
  reviews,
  editing,
  contracts,
  conversations,
  messages,
  attachments,
  search,
  recordChats,
];

/**
 * Each call builds a new app. The data behind it is not created here: the people and the sign-in
 * are read from the request's context, which the caller has to fill.
 */
export function api() {
  const app = new Hono<Env>();
  // Resources are mounted at the root, so each one carries its full path itself. If two of them
  // match the same request, the one mounted earlier gets it first.
  const mount = (resources: Hono<Env>[]) => resources.forEach((resource) => void app.route('/', resource));

  // These routes come before the first gate, so they run without an account, person or
  // organization in the context and have to check tokens or links themselves if they need any.
  mount([signup, events, storageUploads, storageDownloads, signingLinks, reviewLinks, billLinks, officeCallback]);
  mount([publicNewsletter, earlyAccess, changelog, signupPhotos]);

  // Finds out who is calling. Later gates read person without a check, so it must be set here for
  // every request that goes on.
  app.use(async (c, next) => {
    const account = c.var.signIn.accountOf(c.req.header('Authorization'));
    if (!account) return refuse(401, 'Sign in to go on.');
    c.set('account', account);
    c.set('person', c.var.people.find(account.email));
    c.var.person.seenAt = new Date().toISOString();
    await next();
  });
  // Needs a signed-in account but no invitation, so it stands between the two gates.
  mount([signupCompletion]);

  app.use(async (c, next) => {
    const { person, people } = c.var;
    // Stops people without an invitation before any organization is looked up for them.
    if (!person.invited) refuse(403, 'This address has no access to Plovrin. Ask for an invitation.');
    const theirs = people.organizationsOf(person);
    // A missing header becomes NaN, which equals no id, so the first organization is used.
    const asked = Number(c.req.header('X-Organization-Id'));
    // Whoever asks for an organization that is gone, or no longer theirs, learns from /me which one to open instead.
    const current = theirs.find(({ id }) => id === asked) ?? theirs[0];
    // A person without organizations passes with none set. That is allowed here, because the last
    // gate refuses it where one is needed.
    if (current) c.set('organization', current);
    await next();
  });
  // Reachable before the second step is proven. Behind the next gate, a person could not get to
  // the two-step routes that the proof depends on.
  mount([me, twoStep]);

  // Checks the proof of the second step for everything mounted from here on.
  app.use(async (c, next) => {
    demandVerified(c.var.person, c.req.header('X-MFA-Proof'));
    await next();
  });
  // These need a verified person but no organization, so somebody who has none yet can still reach
  // them.
  mount([organizations, operatorsConsole, live]);

  // Demands a current organization, and the very one that was asked for, before the resources run.
  app.use(async (c, next) => {
    const { organization } = c.var;
    // What was meant for one business must not be stored in another.
    const asked = c.req.header('X-Organization-Id');
    // The earlier gate falls back to the first organization. If 7 is asked for and only 3 is left,
    // organization is 3 and the request ends here. Without the header the fallback is accepted.
    // Somebody who asks for an organization but has none gets this 403, not the 409 below.
    if (asked && Number(asked) !== organization?.id) {
      refuse(403, 'This organization does not exist any more, or you no longer belong to it.');
    }
    if (!organization) refuse(409, 'Create an organization first.');
    announceNotices(c);
    await next();
  });
  // Added after the gates and before the resources, so it covers the routes in RESOURCES and none
  // of those mounted earlier.
  app.use(auditWrites);
  mount(RESOURCES);

  return app;
}
