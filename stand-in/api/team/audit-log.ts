import { Hono, type MiddlewareHandler } from 'hono';
import { audit, auditLogOf, isAudited } from '../../data/audit.ts';
import type { Business } from '../../data/business.ts';
import { demand } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, isObject } from '../../routing/answers.ts';

/** The resources whose writes are logged, by the first part of their path, with the list that names their records. */
const SUBJECTS: Record<string, [noun: string, list?: keyof Business] | undefined> = {
  organization: ['Organization'],
  companies: ['Company', 'companies'],
  contacts: ['Contact', 'contacts'],
  works: ['Project', 'works'],
  invoices: ['Invoice', 'invoices'],
  bills: ['Bill', 'bills'],
  files: ['Document', 'files'],
  'expense-reports': ['Expense report', 'expenses'],
  'expense-report-settings': ['Expense policy'],
  'invoice-template': ['Invoice defaults'],
  'invoice-templates': ['Invoice template', 'templates'],
  'purchase-orders': ['Purchase order', 'purchaseOrders'],
  'purchase-requests': ['Purchase request', 'purchaseRequests'],
  'signature-requests': ['Signature request', 'signatureRequests'],
};

/** What a write did, by its method and the rest of its path without ids. Other writes, such as a reading, are not logged. */
const DEEDS: Record<string, string | undefined> = {
  POST: 'created',
  PATCH: 'changed',
  PUT: 'changed',
  DELETE: 'deleted',
  'PUT access': 'sharing changed',
  'POST logo': 'logo changed',
  'DELETE logo': 'logo removed',
  'POST contacts': 'contact added',
  'POST vendor-invite': 'invited to sign in',
  'POST complete': 'uploaded',
  'POST upload-sensitive': 'uploaded',
  'POST requests': 'requested',
  'POST submit': 'submitted',
  'POST confirm': 'confirmed',
  'POST approve': 'approved',
  'POST reject': 'rejected',
  'POST request-changes': 'sent back',
  'POST send': 'sent',
  'POST receive': 'received',
  'POST payments': 'payment recorded',
  'POST pay': 'payment started',
  'POST mark-paid': 'marked as paid',
  'POST dispute': 'disputed',
  'POST void': 'voided',
};

function labelOf(record: unknown) {
  if (!isObject(record)) return undefined;
  const labels = [record.number, record.name, record.filename, record.title, record.description];
  return labels.find((label): label is string => typeof label === 'string' && label !== '');
}

/** Logs every successful write that the tables above name, so that no route has to. */
export const auditWrites: MiddlewareHandler<Env> = async (c, next) => {
  const [resource = '', ...rest] = c.req.path.split('/').slice(2);
  const [noun, list] = SUBJECTS[resource] ?? [];
  const deed = DEEDS[[c.req.method, ...rest.filter((part) => !Number(part))].join(' ')];
  if (!noun || !deed) return next();
  // The record is looked up before the write, which may delete it.
  const rows = list && businessOf(c.var.organization)[list];
  const record = Array.isArray(rows) ? rows.find(({ id }) => id === Number(rest[0])) : undefined;
  await next();
  if (!c.res.ok || isAudited(c)) return;
  const answer: unknown = await c.res
    .clone()
    .json()
    .catch(() => undefined);
  audit(c, { action: `${noun} ${deed}`, object_label: labelOf(record) ?? labelOf(answer) });
};

export const auditLog = new Hono<Env>().get('/audit-log', (c) => {
  demand(c, 'manage_settings', 'read the audit log');
  const onlySensitive = c.req.query('category') === 'sensitive';
  const entries = auditLogOf(c.var.organization).filter(({ isSensitive }) => isSensitive || !onlySensitive);
  return c.json(entries.map(({ isSensitive, ...entry }) => entry));
});
