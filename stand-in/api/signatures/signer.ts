/*
 * Serves signers who come by a link: they read a signature request, fill in and sign or decline
 * it, add, move and remove fields, and fetch page pictures and signed PDFs. The routes all start
 * at findLink, which turns the token in the path into the organization, business, request and
 * signer. Routes that change answers or fields go through findOpenLink, which also demands that
 * this signer's turn is still open. Signing runs in a fixed order: values, then the signer's
 * status, then the next invitations, then the notice to the sender, because the later steps read
 * the state that markSigner leaves.
 */
import { Hono } from 'hono';
import { findFieldType, isRequired } from '../../../src/esign/signature-fields.ts';
import type { SignatureField, SigningRecord } from '../../../src/esign/signature-records.ts';
import { notify } from '../../data/business.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { sendBytes } from '../../files/make-pdf.ts';
import { pagePicture } from '../../files/pages.ts';
import { type Env, invalid, isObject, read, readBody, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import {
  isSensitiveField,
  isWaitedFor,
  markSigner,
  nameOfSigner,
  signedPdf,
  signersToInvite,
} from '../../signatures/requests.ts';
import { invite, signingUrl } from './invitations.ts';

const GEOMETRY = { x: 'number', y: 'number', width: 'number', height: 'number' } as const;

/** What the token in the path stands for. A request whose document was deleted has no valid link any more. */
function findLink(c: Call) {
  // parseInt stops at the first character that is not a digit, so a token such as '12-abc' looks
  // in organization 12. The whole token must then equal a signer's.
  const token = c.req.param('token') ?? '';
  const organization = c.var.people.organizations.get(Number.parseInt(token, 10));
  const business = organization && businessOf(organization);
  const request = business?.signatureRequests.find(({ signers }) => signers.some((one) => one.token === token));
  const signer = request?.signers.find((one) => one.token === token);
  // Files are compared by identity, so deleting one of three documents ends the link for the whole
  // request.
  if (!organization || !business || !signer || !request?.documents.every(({ file }) => business.files.includes(file))) {
    return refuse(404, 'This signing link is not valid');
  }
  const isOpen = request.status === 'sent' && isWaitedFor(signer);
  // Expiry counts only while the link is open, so a signer can come back later to read what they
  // signed. A missing date parses to NaN, the comparison is false, and such a link does not
  // expire.
  if (isOpen && Date.parse(signer.link_expires_at ?? '') <= Date.now()) {
    refuse(410, 'This signing link has expired. Ask the sender for a new one.');
  }
  return { organization, business, request, signer, isOpen };
}
type Link = ReturnType<typeof findLink>;

function findOpenLink(c: Call) {
  const link = findLink(c);
  return link.isOpen ? link : refuse(409, 'These documents can no longer be changed or signed.');
}

const findDocument = ({ request }: Link, id: unknown) =>
  request.documents.find((document) => document.id === Number(id)) ?? refuse(404, 'This request has no such document.');

const ownFields = ({ request, signer }: Link) =>
  request.documents.flatMap(({ fields }) => fields).filter(({ signer_id }) => signer_id === signer.id);

const findOwnField = (c: Call, link: Link) =>
  ownFields(link).find(({ id }) => id === Number(c.req.param('field'))) ?? refuse(404, 'This field is not yours.');

/**
 * A document's status follows the whole request: with one of two signatures given it is still
 * 'pending'.
 */
const showRecord = ({ request: { status, subject, message, documents }, signer }: Link): SigningRecord => ({
  status: status === 'draft' ? 'sent' : status,
  subject,
  message,
  active_signer: { id: signer.id, status: signer.status },
  documents: documents.map((document) => ({
    id: document.id,
    filename: document.file.filename,
    page_count: document.page_count,
    status: status === 'completed' ? 'signed' : 'pending',
    fields: document.fields.map((field) => ({ ...field, sensitive: isSensitiveField(document, field) })),
  })),
});

/**
 * Call this after markSigner, since the body depends on whether that signature completed the
 * request.
 */
function tellSender({ business, request, signer }: Link, did: 'signed' | 'declined') {
  const { subject_type = null, subject_id = null, filename } = request.documents[0]?.file ?? {};
  const title = `${nameOfSigner(signer)} ${did} ${request.batch_name || filename}`;
  const body =
    request.status === 'completed' ? 'Everyone has signed. The signed copy is in Documents.' : request.subject;
  notify(business, request.owners, { kind: `document_${did}`, title, body, subject_type, subject_id });
}

/** The routes behind a signer's link. The token is their only credential. */
export const signingLinks = new Hono<Env>()
  .get('/sign/:token', (c) => {
    const link = findLink(c);
    if (link.isOpen && link.signer.status === 'awaiting')
      markSigner(link.business, link.request, link.signer, 'opened');
    return c.json(showRecord(link));
  })
  .post('/sign/:token', async (c) => {
    // The body is awaited before the link is looked up. From the open check to markSigner nothing
    // waits, so no second request can slip in between.
    const { values } = await readBody(c);
    const link = findOpenLink(c);
    const { organization, business, request, signer } = link;
    // A sent value wins over the stored one, even when it is empty: stored 'Ann' with '' sent
    // gives '', which fails below if the field is required.
    const entered = ({ id, value }: SignatureField) =>
      String((isObject(values) ? values[`${id}`] : null) ?? value ?? '');
    // This check covers the signer's fields before the first is written, so a refused submission
    // changes none of them. Spaces alone count as empty.
    if (ownFields(link).some((field) => isRequired(field) && !entered(field).trim()))
      refuse(422, 'Fill in all required fields.');
    for (const field of ownFields(link)) field.value = entered(field);
    markSigner(business, request, signer, 'signed');
    for (const next of signersToInvite(request)) invite(c, organization, request, next);
    // The link in this mail still works, as findLink accepts a completed request and only isOpen
    // turns false.
    for (const one of request.status === 'completed' ? request.signers : []) {
      c.var.messages.send(one.email, 'Your signed copy', signingUrl(c, one));
    }
    tellSender(link, 'signed');
    return c.json(showRecord(link));
  })
  .post('/sign/:token/decline', (c) => {
    const link = findOpenLink(c);
    markSigner(link.business, link.request, link.signer, 'declined');
    tellSender(link, 'declined');
    return c.json(showRecord(link));
  })
  .post('/sign/:token/fields', async (c) => {
    const shape = { request_file_id: 'number', page: 'number', ...GEOMETRY, field_type: 'string' } as const;
    const asked = await read(c, shape, { required: 'boolean' });
    const link = findOpenLink(c);
    const field_type = findFieldType(asked.field_type)?.id ?? invalid('field_type', 'Value error, unknown type');
    // The spread comes first so that the looked-up field_type replaces the one that was sent.
    const field = {
      ...asked,
      field_type,
      id: link.business.nextId(),
      signer_id: link.signer.id,
      added_by_signer: true,
    };
    findDocument(link, asked.request_file_id).fields.push(field);
    return c.json(field, 201);
  })
  .patch('/sign/:token/fields/:field{\\d+}', async (c) => {
    const geometry = await read(c, GEOMETRY);
    return c.json(Object.assign(findOwnField(c, findOpenLink(c)), geometry));
  })
  .delete('/sign/:token/fields/:field{\\d+}', (c) => {
    const link = findOpenLink(c);
    const field = findOwnField(c, link);
    if (!field.added_by_signer) refuse(403, 'Only fields you added can be removed.');
    const { fields } = findDocument(link, field.request_file_id);
    // ownFields builds a new array, so the removal has to be made in the document's own list.
    fields.splice(fields.indexOf(field), 1);
    return c.body(null, 204);
  })
  .get('/sign/:token/pages/:document{\\d+}/:page{\\d+}', async (c) => {
    // This uses findLink, not findOpenLink, so the pages stay readable after signing.
    const { file } = findDocument(findLink(c), c.req.param('document'));
    return sendBytes(c, await pagePicture(file.bytes, Number(c.req.param('page'))), 'image/png');
  })
  .get('/sign/:token/signed-pdf/:document{\\d+}', async (c) => {
    const link = findLink(c);
    if (link.request.status !== 'completed') refuse(404, 'This document has no signed copy yet.');
    const document = findDocument(link, c.req.param('document'));
    return sendBytes(c, await signedPdf(document, { reveal: true }), 'application/pdf');
  });
