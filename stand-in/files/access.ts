import type { DocumentAnswer, StoredFile } from '../../src/files/stored-file.ts';
import { auditSensitive } from '../data/audit.ts';
import type { Business, Company, Owned } from '../data/business.ts';
import { nameOf } from '../data/employees.ts';
import type { Expense } from '../data/expenses.ts';
import { may, type Right } from '../data/rights.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { invalid, refuse } from '../routing/answers.ts';
import { type Call, isOpenTo } from '../routing/records.ts';
import { mfaStatus } from '../sign-in/verification.ts';
import { requestOf } from '../signatures/requests.ts';
import { type KeptFile, versionsOf } from './store.ts';

type Subject = { record: Owned; label: string; kind: string; companyId?: number; isFor?: (c: Call) => boolean };
type SubjectKind = { right: Right; find: (business: Business, id: number) => Subject | undefined };

const subjectKind = <Row extends Owned>(
  right: Right,
  all: (business: Business) => Row[],
  describe: (row: Row) => Omit<Subject, 'record'>,
): SubjectKind => ({
  right,
  find(business, id) {
    const record = all(business).find((row) => row.id === id);
    return record && { record, ...describe(record) };
  },
});

const companyKind = ({ type }: Company) => (type === 'supplier' ? 'Vendor' : 'Client');

/** Without the right to see bills, a person sees only the reports that they filed, decide on or were given. */
export const maySeeExpense = (c: Call, { claimant, approvers, guests }: Expense) =>
  may(c, 'view_bills') || [claimant, ...approvers, ...guests].includes(c.var.person);

/** The kinds of record that files can belong to. A new kind is one entry here. */
const SUBJECTS: Record<string, SubjectKind | undefined> = {
  company: subjectKind(
    'view_companies',
    ({ companies }) => companies,
    (row) => ({ label: row.name, kind: companyKind(row), companyId: row.id }),
  ),
  work: subjectKind(
    'view_works',
    ({ works }) => works,
    (row) => ({ label: row.name, kind: 'Project', companyId: row.company_ids[0] }),
  ),
  invoice: subjectKind(
    'view_invoices',
    ({ invoices }) => invoices,
    (row) => ({ label: row.number ?? 'Draft', kind: 'Invoice', companyId: row.company_id }),
  ),
  expense_report: subjectKind(
    'manage_bills',
    ({ expenses }) => expenses,
    (row) => ({ label: row.number, kind: 'Expense', isFor: (c) => maySeeExpense(c, row) }),
  ),
  employee: subjectKind(
    'view_employees',
    ({ employees }) => employees,
    (row) => ({ label: nameOf(row), kind: 'Employee' }),
  ),
  bill: subjectKind(
    'view_bills',
    ({ bills }) => bills,
    (row) => ({ label: row.number ?? 'Bill', kind: 'Bill', companyId: row.supplier_id }),
  ),
};

/** The record, if it exists and the person may open it. */
function subjectOf(c: Call, type: string | null, id: number | null) {
  const kind = SUBJECTS[type ?? ''];
  const subject = kind && id && may(c, kind.right) ? kind.find(businessOf(c.var.organization), id) : undefined;
  return subject && isOpenTo(subject.record, c.var.person) && (subject.isFor?.(c) ?? true) ? subject : undefined;
}

/** Ends the request unless the person may open the record. */
export function demandSubject(c: Call, type: string, id: number | null) {
  if (!SUBJECTS[type]) invalid('subject_type', `Input should be one of ${Object.keys(SUBJECTS).join(', ')}`);
  return subjectOf(c, type, id) ?? refuse(404, 'This record does not exist any more, or is not shared with you.');
}

const batchOf = (c: Call, { document_batch_id }: KeptFile) =>
  businessOf(c.var.organization).documentBatches.find(({ id }) => id === document_batch_id);

export const isLogo = ({ purpose }: KeptFile) => purpose === 'logo' || purpose === 'template_logo';
const isUploader = (c: Call, file: KeptFile) => file.uploaded_by === c.var.person.name;

/** The request whose sharing a version has: the last one in which it, or a version before it, was sent. */
function sharingRequestOf(business: Business, file: KeptFile) {
  const upToThis = versionsOf(business, file).filter(({ version_number }) => version_number <= file.version_number);
  return upToThis.map((version) => requestOf(business, version)).find(Boolean);
}

/** Whether the person may know of a file. Opening a sensitive one takes more. */
export function maySee(c: Call, file: KeptFile) {
  const batch = batchOf(c, file);
  const request = sharingRequestOf(businessOf(c.var.organization), file);
  if ([batch, request].some((group) => group && !isOpenTo(group, c.var.person))) return false;
  if (file.subject_type) return subjectOf(c, file.subject_type, file.subject_id) !== undefined;
  return isLogo(file) || isUploader(c, file) || may(c, 'view_works');
}

export const mayDelete = (c: Call, file: KeptFile) => isUploader(c, file) || may(c, 'manage_settings');

/** Finds a version by id, by default the id in the path. Answers 404 if the caller can't see it. */
export function findFile(c: Call, id = Number(c.req.param('id'))): KeptFile {
  const file = businessOf(c.var.organization).files.find((one) => one.id === id);
  return file && maySee(c, file)
    ? file
    : refuse(404, 'This document does not exist any more, or is not shared with you.');
}

/** Ends the request unless the person has the right to sensitive documents and has passed two-step verification. */
export function demandSensitiveAccess(c: Call) {
  if (!may(c, 'view_sensitive_documents'))
    refuse(403, 'Your role can’t open sensitive documents.', 'sensitive_document');
  const { enrolled, verified } = mfaStatus(c.var.person, c.req.header('X-MFA-Proof'));
  if (!enrolled) refuse(403, 'Sensitive documents need two-step verification.', 'mfa_enrollment_required');
  if (!verified) refuse(403, 'Enter the code from your authenticator app.', 'mfa_required');
}

/** Like `findFile`, for a route that hands out what the file contains. */
export function findReadable(c: Call, id?: number): KeptFile {
  const file = findFile(c, id);
  if (file.sensitive) {
    demandSensitiveAccess(c);
    auditSensitive(c, 'Sensitive document opened', file.filename);
  }
  return file;
}

/** A file as the API answers it. */
export function showFile(c: Call, file: KeptFile): StoredFile {
  const { bytes, activity, ...shown } = file;
  return { ...shown, can_delete: mayDelete(c, file) };
}

export function showInLibrary(c: Call, file: KeptFile): DocumentAnswer {
  const subject = subjectOf(c, file.subject_type, file.subject_id);
  const company = businessOf(c.var.organization).companies.find(({ id }) => id === subject?.companyId);
  const batch = batchOf(c, file);
  const [label, kind] =
    file.purpose === 'template_attachment' ? ['Invoice templates', 'Template'] : [null, 'Unattached'];
  return {
    ...showFile(c, file),
    subject_label: subject?.label ?? label,
    subject_kind: subject?.kind ?? kind,
    company_id: company?.id ?? null,
    company_name: company?.name ?? null,
    company_kind: company ? companyKind(company) : null,
    company_owner: company?.owners[0]?.name ?? null,
    last_activity_at: file.activity[0]?.created_at ?? null,
    document_batch_name: batch?.name ?? null,
    document_batch_visibility: batch?.visibility ?? null,
  };
}
