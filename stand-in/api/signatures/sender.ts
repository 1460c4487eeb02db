import { Hono } from 'hono';
import type { AssigneeQuestion, SignatureRequestChanges } from '../../../src/esign/signature-api.ts';
import type { AssigneeSuggestion, FileSignature, SignatureRequest } from '../../../src/esign/signature-records.ts';
import { parseEmailList } from '../../../src/lib/formats/email-list.ts';
import type { ApiSharing } from '../../../src/state/sharing.ts';
import { type Business, contactOf, nameOf, sumOf } from '../../data/business.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { demandSensitiveAccess, demandSubject, findFile, findReadable, showInLibrary } from '../../files/access.ts';
import { makePdf, sendBytes } from '../../files/make-pdf.ts';
import { asPdf, pageCount, pagePicture } from '../../files/pages.ts';
import { type KeptFile, storeFile } from '../../files/store.ts';
import { type Env, invalid, readBody, refuse } from '../../routing/answers.ts';
import { readChanges } from '../../routing/changes.ts';
import { type Call, isOpenTo, sharingOf } from '../../routing/records.ts';
import { findBlanks } from '../../signatures/find-blanks.ts';
import {
  documentStatusOf,
  isWaitedFor,
  type KeptDocument,
  type KeptRequest,
  markSent,
  nameOfSigner,
  newSigner,
  recordStep,
  requestOf,
  signedPdf,
  signersToInvite,
} from '../../signatures/requests.ts';
import { invite } from './invitations.ts';

const ONE = '/signature-requests/:id{\\d+}';

function findRequest(c: Call) {
  const request = businessOf(c.var.organization).signatureRequests.find(({ id }) => id === Number(c.req.param('id')));
  return request && isOpenTo(request, c.var.person)
    ? request
    : refuse(404, 'This signature request does not exist any more.');
}

function findDraft(c: Call) {
  const request = findRequest(c);
  return request.status === 'draft' ? request : refuse(409, 'This request has been sent already.');
}

function sendingOf(c: Call, file: KeptFile) {
  const request = requestOf(businessOf(c.var.organization), file);
  const document = request?.documents.find((one) => one.file === file);
  return request && document && { request, document };
}

/** An invoice as a PDF to sign. It joins the organization's files only when it is sent. */
function invoiceFile(c: Call, id: number) {
  const business = businessOf(c.var.organization);
  const { label, companyId } = demandSubject(c, 'invoice', id);
  const lines = business.invoices.find((invoice) => invoice.id === id)?.lines ?? [];
  const bytes = makePdf([
    `# Invoice ${label}`,
    '',
    `For ${nameOf(business.companies, companyId)}`,
    '',
    ...lines.map(({ description, amount }) => `${description}\t$${amount}`),
    `## Total\t$${sumOf(lines)}`,
    '',
    '',
    'Signature: ______________________________',
  ]);
  return storeFile(
    { ...business, files: [] },
    {
      filename: `${label}.pdf`,
      content_type: 'application/pdf',
      bytes,
      uploaded_by: c.var.person.name,
      purpose: 'attachment',
      subject_type: 'invoice',
      subject_id: id,
    },
  );
}

async function documentOf({ nextId }: Business, file: KeptFile): Promise<KeptDocument> {
  if (file.signature_status === 'voided') refuse(409, `${file.filename} is void.`);
  const id = nextId();
  const pdf = await asPdf(file.bytes);
  return { id, file, page_count: await pageCount(pdf), fields: findBlanks(pdf, id, nextId) };
}

type NewRequest = ApiSharing & { file_ids: number[]; invoice_ids: number[]; batch_name: string };

export const signatureRequests = new Hono<Env>()
  .post('/signature-requests', async (c) => {
    const { person, organization } = c.var;
    const business = businessOf(organization);
    const asked = await readChanges<NewRequest>(c, {
      file_ids: 'list',
      invoice_ids: 'list',
      batch_name: 'string',
      visibility: 'string',
      access: 'list',
    });
    const { file_ids = [], invoice_ids = [], access } = asked;
    const files = [...file_ids.map((id) => findReadable(c, id)), ...invoice_ids.map((id) => invoiceFile(c, id))];
    const first = files[0] ?? invalid('file_ids', 'Value error, choose at least one document');
    const documents = await Promise.all(files.map((file) => documentOf(business, file)));
    const request: KeptRequest = {
      id: business.nextId(),
      owners: [person],
      guests: [...organization.members.keys()].filter(
        (one) => one !== person && access?.some(({ user_id }) => user_id === one.id),
      ),
      visibility: asked.visibility === 'private' ? 'private' : 'public',
      status: 'draft',
      cc: '',
      signers: [],
      documents,
      batch_name: asked.batch_name ?? '',
      subject: `Signature requested: ${asked.batch_name || first.filename}`,
      message: `${person.name} sent you a document to review.`,
    };
    business.signatureRequests.push(request);
    const contact = contactOf(business, showInLibrary(c, first).company_id ?? 0);
    const { id, subject, message, batch_name } = request;
    return c.json<SignatureRequest, 201>(
      {
        id,
        subject,
        message,
        batch_name,
        to_name: contact?.name,
        to_email: contact?.email,
        signers: [],
        documents: documents.map(({ file, ...document }) => ({ ...document, filename: file.filename })),
      },
      201,
    );
  })
  .patch(ONE, async (c) => {
    const business = businessOf(c.var.organization);
    const {
      signers = [],
      fields = [],
      ...changes
    } = await readChanges<SignatureRequestChanges>(c, {
      subject: 'string',
      message: 'string',
      cc: 'string',
      batch_name: 'string',
      routing: 'string',
      signers: 'list',
      fields: 'list',
    });
    const request = findDraft(c);
    const unreachable = signers.find(({ email }) => !/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email));
    if (unreachable) refuse(422, `Enter a valid email address for ${nameOfSigner(unreachable)}.`);
    Object.assign(request, { routing: null }, changes, {
      signers: signers.map((signer) => newSigner(business, signer)),
    });
    for (const document of request.documents) {
      const own = fields.filter(({ request_file_id }) => request_file_id === document.id);
      document.fields = own.map((field) => ({ ...field, id: business.nextId() }));
    }
    return c.body(null, 204);
  })
  .delete(ONE, (c) => {
    const all = businessOf(c.var.organization).signatureRequests;
    all.splice(all.indexOf(findDraft(c)), 1);
    return c.body(null, 204);
  })
  .post(`${ONE}/send`, (c) => {
    const { organization, messages } = c.var;
    const request = findDraft(c);
    if (request.signers.length === 0) refuse(422, 'Add at least one recipient.');
    markSent(businessOf(organization), request);
    const invited = signersToInvite(request).map((signer) => invite(c, organization, request, signer));
    for (const address of parseEmailList(request.cc)) messages.send(address, request.subject, 'A copy, without a link');
    return c.json({ email_sent: invited.every(({ email_sent }) => email_sent), signing_url: invited[0]?.signing_url });
  })
  .post(`${ONE}/resend`, async (c) => {
    const { organization, person } = c.var;
    const { signer_id } = await readBody(c);
    const request = findRequest(c);
    const signers = request.signers.filter((signer) => isWaitedFor(signer) && (signer_id ?? signer.id) === signer.id);
    if (request.status !== 'sent' || signers.length === 0)
      refuse(409, 'This request is not waiting for that signature.');
    const invited = signers.map((signer) => invite(c, organization, request, signer));
    const detail = signers.map(nameOfSigner).join(', ');
    recordStep(businessOf(organization), request, 'New signing link', { detail, actor: person.name, via: 'Email' });
    return c.json({ signers: invited });
  })
  /**
   * The fields under the organization's own name are for the first signer if that one is a member, and else for the
   * second. Without such fields it assigns nothing.
   */
  .post(`${ONE}/suggest-assignees`, async (c) => {
    const { signers = [], fields = [] } = await readChanges<AssigneeQuestion>(c, { signers: 'list', fields: 'list' });
    findDraft(c);
    const { name, members } = c.var.organization;
    const isMemberFirst = [...members.keys()].some(({ email }) => email === signers[0]?.email);
    const isOurs = fields.map(({ section }) => section?.includes(name) === true);
    return c.json<AssigneeSuggestion>({
      source: isOurs.includes(true) ? 'model' : 'none',
      assignments: isOurs.map((ours, index) => ({ index, signer_position: ours === isMemberFirst ? 1 : 2 })),
    });
  })
  .get(`${ONE}/sharing`, (c) => c.json(sharingOf(findRequest(c))))
  .get(`${ONE}/pages/:document{\\d+}/:page{\\d+}`, async (c) => {
    const document = findRequest(c).documents.find(({ id }) => id === Number(c.req.param('document')));
    if (!document) return refuse(404, 'This request has no such document.');
    if (document.file.sensitive) demandSensitiveAccess(c);
    const bytes = c.req.query('filled') === 'true' ? await signedPdf(document, { reveal: false }) : document.file.bytes;
    return sendBytes(c, await pagePicture(bytes, Number(c.req.param('page'))), 'image/png');
  })
  .get('/files/:id{\\d+}/signature', (c) => {
    const sending = sendingOf(c, findFile(c));
    if (!sending) return c.json(null);
    const { request, document } = sending;
    return c.json<FileSignature>({
      request_id: request.id,
      request_file_id: document.id,
      page_count: document.page_count,
      status: documentStatusOf(request),
      sensitive: document.file.sensitive,
      routing: request.routing,
      signer_name: (request.signers.find(isWaitedFor) ?? request.signers[0])?.name,
      signers: request.signers.map(({ token, ...signer }, index) => ({ ...signer, position: index + 1 })),
    });
  })
  .get('/files/:id{\\d+}/signed-pdf', async (c) => {
    const reveal = c.req.query('reveal') === '1';
    const sending = sendingOf(c, reveal ? findReadable(c) : findFile(c));
    if (sending?.request.status !== 'completed') return refuse(404, 'This document has no signed copy.');
    return sendBytes(c, await signedPdf(sending.document, { reveal }), 'application/pdf');
  });
