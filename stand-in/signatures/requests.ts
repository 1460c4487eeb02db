import { randomUUID } from 'node:crypto';
import type {
  DocumentSignatureStatus,
  Routing,
  SignatureField,
  Signer,
  SignerStatus,
  SigningRecord,
} from '../../src/esign/signature-records.ts';
import type { Business, Owned } from '../data/business.ts';
import { moment } from '../demo-data/days.ts';
import { stamp } from '../files/pages.ts';
import { addActivity, type KeptFile } from '../files/store.ts';

const LINK_DAYS = 14;

export type KeptSigner = Signer & { id: number; status: SignerStatus; token?: string; link_expires_at?: string };
export type KeptDocument = { id: number; file: KeptFile; page_count: number; fields: SignatureField[] };
/** A signature request. Its first owner is the sender. */
export type KeptRequest = Owned & {
  status: 'draft' | SigningRecord['status'];
  subject: string;
  message: string;
  batch_name: string;
  cc: string;
  routing?: Routing | null;
  signers: KeptSigner[];
  documents: KeptDocument[];
};

export const newSigner = ({ nextId }: Business, { name, email }: Signer): KeptSigner => ({
  id: nextId(),
  name,
  email,
  status: 'pending',
});

export const nameOfSigner = ({ name, email }: Signer) => name || email;
export const isWaitedFor = ({ status }: KeptSigner) => status === 'awaiting' || status === 'opened';

/** The request in which a file was last sent. */
export const requestOf = ({ signatureRequests }: Business, file: KeptFile) =>
  signatureRequests.find(({ id }) => id === file.signature_batch_id);

export function documentStatusOf({ status, signers }: KeptRequest): DocumentSignatureStatus {
  if (status === 'completed') return 'signed';
  if (status === 'declined' || status === 'voided') return status;
  return signers.some((signer) => signer.status === 'opened') ? 'opened' : 'pending';
}

/** Writes what happened into the history of the request's documents, and gives them its status. */
export function recordStep(
  business: Business,
  request: KeptRequest,
  label: string,
  more: Parameters<typeof addActivity>[3],
) {
  for (const { file } of request.documents) {
    if (file.signature_batch_id === request.id) file.signature_status = documentStatusOf(request);
    addActivity(business, file, label, more);
  }
}

/** Gives a signer a new link in place of the old one. Its token begins with the id of the organization. */
export function renewLink(organizationId: number, signer: KeptSigner, daysAgo = 0) {
  signer.token = `${organizationId}-${randomUUID()}`;
  signer.link_expires_at = moment(LINK_DAYS - daysAgo);
  signer.status = 'awaiting';
}

/** The signers whose turn has come and who have no link yet. */
export function signersToInvite({ signers, routing }: KeptRequest) {
  const open = signers.filter(({ status }) => status !== 'signed');
  return (routing === 'parallel' ? open : open.slice(0, 1)).filter(({ status }) => status === 'pending');
}

/** Ends the request in which a file is still waiting for signatures, with all its documents. */
export function voidRequestOf(business: Business, file: KeptFile) {
  const request = requestOf(business, file);
  if (request?.status !== 'sent') return;
  request.status = 'voided';
  for (const document of request.documents) document.file.signature_status = 'voided';
}

/** Turns a draft into a sent request, which replaces any open request for the same files. */
export function markSent(business: Business, request: KeptRequest, created_at = moment(0)) {
  for (const { file } of request.documents) voidRequestOf(business, file);
  // The history lists only sends that have a name.
  const name = request.batch_name || request.documents[0]?.file.filename.replace(/\.\w+$/, '');
  for (const { file, fields } of request.documents) {
    if (!business.files.includes(file)) business.files.push(file);
    file.signature_batch_id = request.id;
    file.signature_batch_name = name ?? null;
    file.signature_batch_visibility = request.visibility;
    for (const field of fields) field.signer_id = request.signers[(field.signer_position ?? 1) - 1]?.id;
  }
  request.status = 'sent';
  const detail = request.signers.map(nameOfSigner).join(', ');
  recordStep(business, request, 'Sent for signature', {
    detail,
    actor: request.owners[0]?.name,
    via: 'Email',
    created_at,
  });
}

/** Sets a signer's status, and updates the request's status to match. */
export function markSigner(
  business: Business,
  request: KeptRequest,
  signer: KeptSigner,
  status: 'opened' | 'signed' | 'declined',
  created_at = moment(0),
) {
  signer.status = status;
  if (status === 'declined') request.status = 'declined';
  if (request.signers.every((one) => one.status === 'signed')) request.status = 'completed';
  const label = { opened: 'Opened', signed: 'Signed', declined: 'Declined' }[status];
  recordStep(business, request, label, { actor: nameOfSigner(signer), via: 'Signing link', created_at });
}

/** In a sensitive document, free text counts as a taxpayer or bank account number. */
export const isSensitiveField = ({ file }: KeptDocument, { field_type }: SignatureField) =>
  file.sensitive && field_type === 'text';

/** The document as a PDF with what the signers entered. */
export function signedPdf(document: KeptDocument, { reveal }: { reveal: boolean }) {
  const marks = document.fields.flatMap((field) => {
    const value = field.field_type === 'checkbox' ? field.value && 'X' : field.value;
    if (!value) return [];
    const isMasked = !reveal && isSensitiveField(document, field);
    return { ...field, value: isMasked ? value.replace(/\d(?=(\D*\d){4})/g, '*') : value };
  });
  return stamp(document.file.bytes, marks);
}
