/*
 * Lists the open suggestions, shows the mail and attachments behind them, and lets a person
 * dismiss or approve them. Every suggestion is looked up in the caller's own inbox through
 * inboxOf, so another person's id answers 404. Suggestions from one mail form a group: approving
 * one approves all that are still open, while dismissing closes just the one. Closed suggestions
 * stay in the list with isOpen set to false. Two further routes offer company matches and the next
 * bill number.
 */
import { Hono } from 'hono';
import type {
  AttachmentTable,
  CompanyMatch,
  EmailAnswer,
  InboxSuggestion,
} from '../../../src/intake/suggestions/inbox-api.ts';
import { may } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, invalid, isObject, read, readBody, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { listedCompanies } from '../companies/companies.ts';
import { demandGoogle } from '../connections/google.ts';
import { addSuggestion, nextBillNumber } from './add-suggestion.ts';
import { inboxOf, type Suggestion, scanStatus, senderOf } from './scan.ts';

/**
 * Kinds other than bill and bank_transaction, such as new_contact, need the right to manage
 * companies.
 */
function rightToAdd({ kind }: Suggestion) {
  if (kind === 'bill') return 'view_bills';
  return kind === 'bank_transaction' ? 'manage_payments' : 'manage_companies';
}
const needsAccess = (c: Call, suggestion: Suggestion) => !may(c, rightToAdd(suggestion));

/**
 * The finding is spread after the two defaults, so it can replace them, and before the fields that
 * are worked out here. The mail itself and isOpen are taken out of the answer.
 */
function show(c: Call, suggestion: Suggestion): InboxSuggestion {
  const { mail, isOpen, ...finding } = suggestion;
  return {
    changes: [],
    one_click: false,
    ...finding,
    group_key: mail.message_id,
    sender_display: mail.sender,
    needs_access: needsAccess(c, suggestion),
    has_attachment: mail.files.length > 0,
  };
}

/**
 * Finds closed suggestions too, which lets approve answer 409 for one that is already dealt with
 * and 404 for an unknown id.
 */
const find = (c: Call) =>
  inboxOf(c).suggestions.find(({ id }) => id === Number(c.req.param('id'))) ??
  refuse(404, 'This suggestion does not exist any more.');

function findMail(c: Call) {
  demandGoogle(c, 'gmail_read');
  return find(c).mail;
}
/**
 * The part is the position in the mail's files, the same number that the email route gives out as
 * part_id. A position past the end, or text that is no number, finds nothing and answers 404.
 */
const findFile = (c: Call) =>
  findMail(c).files[Number(c.req.param('part'))] ?? refuse(404, 'This attachment is gone from Gmail.');

/** Scores a name against the typed one: the same, beginning with it, or beginning with the same word. */
function scoreOf(name: string, typed: string) {
  // For "acme ltd", typing "acme ltd" gives 1, "acme" gives 0.9 and "acme inc" gives 0.7. Both
  // names must already be in the same case.
  if (name === typed) return 1;
  if (name.startsWith(typed)) return 0.9;
  return name.split(' ')[0] === typed.split(' ')[0] ? 0.7 : 0;
}

const PATH = '/suggestions/:id{\\d+}';

export const inboxSuggestions = new Hono<Env>()
  .basePath('/inbox')
  .get('/suggestions', (c) => {
    // This call ends a check that is due, so its findings are already in the list read on the next
    // line.
    const scan = scanStatus(c);
    const open = inboxOf(c).suggestions.filter(({ isOpen }) => isOpen);
    return c.json({ suggestions: open.map((one) => show(c, one)), scan });
  })
  .post(`${PATH}/dismiss`, async (c) => {
    const { mute } = await read(c, {}, { mute: 'string' });
    // An unknown value is refused before the suggestion is closed, so a wrong request changes
    // nothing.
    if (mute && mute !== 'address' && mute !== 'domain') invalid('mute', "Input should be 'address' or 'domain'");
    const suggestion = find(c);
    suggestion.isOpen = false;
    // Muting works on later checks; suggestions already listed from this sender stay open.
    if (mute === 'address' || mute === 'domain') inboxOf(c).muted.add(senderOf(suggestion.mail)[mute]);
    return c.body(null, 204);
  })
  .post(`${PATH}/approve`, async (c) => {
    const { edits } = await readBody(c);
    const primary = find(c);
    // Compares the mail objects themselves: suggestions found in one mail share the same object.
    const group = inboxOf(c).suggestions.filter(({ mail, isOpen }) => isOpen && mail === primary.mail);
    if (!primary.isOpen) refuse(409, 'This suggestion was already added or dismissed.');
    // One suggestion beyond the person's rights blocks the whole group, because approval closes
    // all of it.
    if (group.some((one) => needsAccess(c, one))) refuse(403, 'Your role does not allow you to add this.');
    const result = await addSuggestion(c, primary, group, isObject(edits) ? edits : {});
    // Runs after addSuggestion has succeeded, so a refusal in there, such as a missing amount,
    // leaves the group open for another try.
    for (const one of group) one.isOpen = false;
    return c.json(result);
  })
  .get(`${PATH}/email`, async (c) => {
    const { subject, sender, received_at, html, text, files } = findMail(c);
    const attachments = files.map(async ({ name, type, bytes }, index) => ({
      part_id: String(index),
      filename: name,
      mime_type: type,
      inline: false,
      size: (await bytes()).length,
    }));
    return c.json<EmailAnswer>({
      subject,
      sender,
      received_at,
      html,
      text,
      attachments: await Promise.all(attachments),
    });
  })
  .get(`${PATH}/attachments/:part`, async (c) => {
    const { bytes, type } = findFile(c);
    return c.body(await bytes(), 200, { 'Content-Type': type });
  })
  .get(`${PATH}/attachments/:part/table`, (c) => {
    const rows = findFile(c).rows ?? refuse(422, 'This file is not a spreadsheet.');
    return c.json<AttachmentTable>({ sheets: [{ name: 'Sheet 1', rows }] });
  })
  .get('/company-matches', (c) => {
    const typed = c.req.query('q')?.toLowerCase() ?? '';
    const scored = listedCompanies(c).map(({ id, name, type, website }) => ({
      id,
      name,
      type,
      website,
      score: scoreOf(name.toLowerCase(), typed),
    }));
    // Companies that do not match are left out. The sort is stable, so equal scores keep the order
    // of the company list.
    return c.json<CompanyMatch[]>(scored.filter(({ score }) => score > 0).sort((a, b) => b.score - a.score));
  })
  .get('/next-bill-number', (c) => c.json({ number: nextBillNumber(businessOf(c.var.organization)) }));
