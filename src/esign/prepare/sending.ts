/*
 * Turns a draft into the request that is saved and sent, and words the notice shown afterwards.
 * `changesOf` checks the draft step by step and throws at the first obstacle, so nothing has been
 * saved or sent when its text appears. The notices then read the same changes rather than the
 * draft, so they speak of the signers and routing that were really submitted.
 */
import { parseEmailList } from '../../lib/formats/email-list';
import type { SignatureRequestChanges } from '../signature-api';
import { isRequired } from '../signature-fields';
import { type Draft, givenName, keysOf } from './draft';

export function ccListOf({ cc, copySelf }: Draft, ownEmail: string) {
  const list = parseEmailList(cc);
  const isListed = list.some((address) => address.toLowerCase() === ownEmail.toLowerCase());
  return copySelf && ownEmail && !isListed ? [...list, ownEmail] : list;
}

/** The request as it is saved before sending. Throws the text to show when the draft can't be sent yet. */
export function changesOf(draft: Draft, ownEmail: string): SignatureRequestChanges {
  // Rows with neither name nor email are left out, so signer positions count these rows and not
  // the draft's. With A, an empty row and B, the fields of B get position 2.
  const rows = draft.recipients.filter(givenName);
  const signers = rows.map(({ name, email }) => ({ name: name.trim(), email: email.trim() }));
  const [first, second] = signers;
  if (!first) throw new Error('Add at least one recipient');
  // An empty row that still owns fields must stop here. It is missing from `rows`, so `indexOf`
  // would give -1 and its fields position 0.
  const unnamed = draft.recipients.findIndex(
    (recipient) => !givenName(recipient) && draft.fields.some(({ recipientKey }) => recipientKey === recipient.key),
  );
  // This number counts the draft's own rows, empty ones included, as `displayName` does.
  if (unnamed >= 0) throw new Error(`Name signer ${unnamed + 1}, or give their fields to somebody else`);
  if (second && !draft.routing) throw new Error('Choose whether recipients sign in order or everyone at once');
  const idle = rows.filter(({ key }) => !draft.fields.some(({ recipientKey }) => recipientKey === key));
  if (idle.length > 0) throw new Error(`Give each recipient at least one field: ${idle.map(givenName).join(', ')}`);

  // `routing` stays undefined for a single signer, even if the draft still holds a choice.
  return {
    subject: draft.subject,
    message: draft.note,
    to_name: first.name,
    to_email: first.email,
    cc: ccListOf(draft, ownEmail).join(', '),
    batch_name: draft.batchName.trim(),
    routing: second && draft.routing,
    signers,
    fields: draft.fields.map((field) => ({
      request_file_id: field.request_file_id,
      page: field.page,
      x: field.x,
      y: field.y,
      width: field.width,
      height: field.height,
      field_type: field.field_type,
      required: isRequired(field),
      label: field.label ?? '',
      section: field.section ?? '',
      signer_position: keysOf(rows).indexOf(field.recipientKey) + 1,
    })),
  };
}

export function sentNotice({ signers, routing, to_email }: SignatureRequestChanges, isMailed: boolean) {
  if (!isMailed) {
    return routing === 'parallel'
      ? 'The request is waiting for signatures, but not everybody got the email.'
      : 'The request is waiting for a signature. Copy the link for the first signer.';
  }
  if (routing === 'parallel') return `Signing links sent to everyone at once (${signers.length} people)`;
  // In order, the first signer alone has been mailed, hence the single address and "1 of 2".
  return `Signing link sent to ${to_email}${signers.length > 1 ? ` (1 of ${signers.length}, in order)` : ''}`;
}

/** Tells of a request whose answer was lost. Nothing shows whether its e-mail went out. */
export function foundNotice({ routing }: SignatureRequestChanges, reason?: string) {
  const waiting = `The request is waiting for ${routing === 'parallel' ? 'signatures' : 'a signature'}.`;
  const next = 'If no email arrives, resend the link from the document.';
  // A missing reason is filtered out, so it leaves no double space.
  return [waiting, reason, next].filter(Boolean).join(' ');
}
