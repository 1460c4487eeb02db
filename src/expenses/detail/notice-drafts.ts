import { joinEmailList } from '../../lib/formats/email-list';
import { formatMoneyExact } from '../../lib/formats/money';
import { isolate } from '../../lib/formats/names';
import { BLANK_EMAIL, type EmailDraft } from '../../records/email/EmailComposeDialog';
import { plainMessage } from '../../records/email/placeholders';
import type { TeamMember } from '../../state/data';
import { can, normalizeRole } from '../../state/roles';
import type { ApiApprovalChain } from '../../team/approval-chain-list';
import type { ExpenseNoticeResult } from '../expense-api';
import { type ExpenseReport, totalOf } from '../expense-report';

export type ChainPerson = { name: string; userId?: string };

/** The approvers whom a request for approval is meant for. */
export function chainPeopleOf(report: ExpenseReport, chain?: ApiApprovalChain): ChainPerson[] {
  if (report.status === 'awaiting_approval') {
    const pending = (report.approval_steps ?? []).filter(({ status }) => status === 'pending');
    return pending.map(({ approver_name }) => ({ name: approver_name }));
  }
  if (report.status !== 'ready' || !chain?.enabled) return [];
  return chain.steps
    .filter(({ min_amount }, at) => at === 0 || Number(min_amount) <= totalOf(report))
    .map(({ approver_name, approver_user_id }) => ({ name: approver_name, userId: approver_user_id?.toString() }));
}

export const emailOf = (person: ChainPerson | undefined, members: TeamMember[]) =>
  members.find(({ id, name }) => (person?.userId ? id === person.userId : name === person?.name))?.email ?? '';

/** The explicit permissions of other members are not known, so their roles decide. */
export const payersOf = (members: TeamMember[]) =>
  members.filter(({ role, email }) => email && can(normalizeRole(role), 'manage_payments'));

const amountOf = (report: ExpenseReport) => formatMoneyExact(totalOf(report));

const draftOf = (subject: string, paragraphs: string[]): EmailDraft => ({
  ...BLANK_EMAIL,
  subject,
  message: plainMessage(paragraphs.join('\n\n')),
});

export const approvalDraft = (report: ExpenseReport) =>
  draftOf(`Expense report ${report.number} for review`, [
    `${report.claimant_name || 'A teammate'} submitted expense report ${report.number} (${amountOf(report)}) on Plovrin.`,
    'The Excel form is attached for reference. Open the report in Plovrin to review and decide.',
  ]);

export const paymentDraft = (report: ExpenseReport) =>
  draftOf(`Expense report ${report.number} is ready to pay`, [
    `Expense report ${report.number} from ${report.claimant_name || 'a teammate'} (${amountOf(report)}) is approved and ready to pay on Plovrin.`,
    'Open the report to mark it paid when reimbursement is complete.',
  ]);

export const paidDraft = (report: ExpenseReport, sender: string) =>
  draftOf(`Expense report ${report.number} has been paid`, [
    `Hi ${report.claimant_name?.trim() || 'there'},`,
    `${sender || 'Someone'} marked expense report ${report.number} (${amountOf(report)}) as paid on Plovrin.`,
    'Your reimbursement is complete.',
  ]);

/** The fields that all three e-mails send. Empty ones are left out. */
export const mailFields = ({ subject, message, cc, copySelf }: EmailDraft) => ({
  subject: subject.trim() || undefined,
  message: message || undefined,
  cc: joinEmailList(cc) || undefined,
  send_me_a_copy: copySelf,
});

export function sentText(what: string, { from, notified }: ExpenseNoticeResult, isFromGmail = false) {
  const sent = isFromGmail && from ? `${what} sent from ${from}` : `${what} sent`;
  return notified?.length ? `${sent} · notified ${notified.map(isolate).join(', ')} in Plovrin` : sent;
}
