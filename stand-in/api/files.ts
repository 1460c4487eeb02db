import { randomUUID } from 'node:crypto';
import { Hono } from 'hono';
import type { StoredFile } from '../../src/files/file-api.ts';
import { kept } from '../data/kept.ts';
import type { Directory, Organization } from '../data/people.ts';
import { may } from '../data/rights.ts';
import { businessOf } from '../demo-data/season.ts';
import { type Env, invalid, read, refuse } from '../routing/answers.ts';
import type { Call } from '../routing/records.ts';
import { findCompany, listedCompanies } from './companies.ts';
import { findWork, listedWorks } from './works.ts';

type Upload = Pick<StoredFile, 'id' | 'filename' | 'content_type' | 'size'> & { isStored: boolean; place: Place };
type Place = Pick<StoredFile, 'purpose' | 'subject_type' | 'subject_id'>;

/** Uploads by the secret key in their URL, which is the only credential that storage checks. */
const uploadsOf = kept((_: Directory) => new Map<string, Upload>());
const filesOf = kept((_: Organization): StoredFile[] => []);

/** The purpose and record of a new file. Answers 404 if the person may not open the record. */
function placeOf(
  c: Call,
  { purpose, subject_type, subject_id }: Partial<Omit<Place, 'purpose'>> & { purpose?: string },
): Place {
  if (subject_type === 'company') findCompany(c, Number(subject_id));
  else if (subject_type === 'work') findWork(c, Number(subject_id));
  else if (subject_type) invalid('subject_type', "Input should be 'company' or 'work'");
  if (!purpose) return invalid('purpose', 'Field required');
  return {
    purpose: purpose as Place['purpose'],
    subject_type: subject_type || null,
    subject_id: subject_id ? Number(subject_id) : null,
  };
}

function mayOpen(c: Call, { subject_type, subject_id }: Place) {
  if (!subject_type) return true;
  if (!may(c, subject_type === 'work' ? 'view_works' : 'view_companies')) return false;
  const records = subject_type === 'work' ? listedWorks(c) : listedCompanies(c);
  return records.some(({ id }) => id === subject_id);
}

function keep(c: Call, file: Omit<Upload, 'isStored' | 'place'>, place: Place, sensitive = false): StoredFile {
  const { person, organization } = c.var;
  const record: StoredFile = {
    ...{ id: file.id, filename: file.filename, content_type: file.content_type, size: file.size },
    ...{ ...place, document_kind: null, sensitive, signature_status: null, version_number: 1 },
    ...{ created_at: new Date().toISOString(), uploaded_by: person.name, can_delete: true },
  };
  filesOf(organization).push(record);
  if (place.subject_type === 'work') {
    const { id, filename: name, created_at: date } = record;
    const document = { id, company_id: null, name, type: 'Attachment', date, shared_with: [], can_delete: true };
    findWork(c, Number(place.subject_id)).documents.push(document);
  }
  return record;
}

async function readFile(c: Call) {
  const form = await c.req.formData();
  const file = form.get('file');
  const text = (name: string) => form.get(name)?.toString();
  return file instanceof File ? { file, text } : invalid('file', 'Field required');
}

/** The file storage. Accepts an upload from anybody who knows its URL, without a sign-in. */
export const storage = new Hono<Env>().put('/storage/:key', async (c) => {
  const upload = uploadsOf(c.var.people).get(c.req.param('key'));
  if (!upload || c.req.header('Authorization')) return c.text('AccessDenied', 403);
  if (c.req.header('Content-Type') !== upload.content_type) return c.text('SignatureDoesNotMatch', 403);
  upload.isStored = (await c.req.arrayBuffer()).byteLength === upload.size;
  return upload.isStored ? c.body(null, 200) : c.text('IncompleteBody', 400);
});

export const files = new Hono<Env>()
  .post('/files/upload-url', async (c) => {
    const { filename, content_type, size, ...asked } = await read(
      c,
      { purpose: 'string', filename: 'string', content_type: 'string', size: 'number' },
      { subject_type: 'string', subject_id: 'number' },
    );
    if (/\bw-?9\b/i.test(filename)) refuse(409, 'This file has to be uploaded securely.', 'sensitive_upload');
    const key = randomUUID();
    const id = businessOf(c.var.organization).nextId();
    const upload = { id, filename, content_type, size, place: placeOf(c, asked), isStored: false };
    uploadsOf(c.var.people).set(key, upload);
    const upload_url = new URL(`/api/storage/${key}`, c.req.url).href;
    return c.json({ upload_url, headers: { 'Content-Type': content_type }, file_id: id });
  })
  .post('/files/:id{\\d+}/complete', (c) => {
    const uploads = uploadsOf(c.var.people);
    const [key, upload] = [...uploads].find(([, { id }]) => id === Number(c.req.param('id'))) ?? [];
    if (!key || !upload?.isStored) return refuse(409, 'Nothing has been uploaded yet.');
    uploads.delete(key);
    return c.json(keep(c, upload, upload.place));
  })
  .post('/files/upload-sensitive', async (c) => {
    const { file, text } = await readFile(c);
    const subject_id = Number(text('subject_id')) || null;
    const place = placeOf(c, { purpose: text('purpose'), subject_type: text('subject_type'), subject_id });
    const { name: filename, type: content_type, size } = file;
    const id = businessOf(c.var.organization).nextId();
    return c.json(keep(c, { id, filename, content_type, size }, place, true));
  })
  .get('/files/library', (c) => c.json(filesOf(c.var.organization).filter((file) => mayOpen(c, file))))
  .get('/files', (c) => {
    const place = placeOf(c, { purpose: 'any', ...c.req.query() });
    const isThere = (file: StoredFile) =>
      file.subject_type === place.subject_type && file.subject_id === place.subject_id;
    return c.json(filesOf(c.var.organization).filter(isThere));
  })
  /** Classifies a file by its name alone. */
  .post('/contracts/classify', async (c) => {
    const { file } = await readFile(c);
    const name = file.name.toLowerCase();
    const kinds = {
      bill: /invoice|bill/,
      receipt: /receipt/,
      ap_contract: /vendor|supplier/,
      ar_contract: /agreement/,
    };
    const type = Object.entries(kinds).find(([, words]) => words.test(name))?.[0] ?? 'other';
    const party = listedCompanies(c).find((company) => name.includes(company.name.toLowerCase()));
    return c.json({ type, party_name: party?.name ?? null });
  });
