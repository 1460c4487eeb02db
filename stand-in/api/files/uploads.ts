import { randomUUID } from 'node:crypto';
import { Hono } from 'hono';
import type { FilePurpose } from '../../../src/files/stored-file.ts';
import { kept } from '../../data/kept.ts';
import type { Directory } from '../../data/people.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { demandSubject, findFile, showFile } from '../../files/access.ts';
import { isSensitiveKind, type KeptFile, storeFile, storeVersion } from '../../files/store.ts';
import { type Env, invalid, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';

const MOST_BYTES = 25 * 1024 * 1024;

type Place = { purpose: string; subject_type?: string; document_kind?: string } & Partial<
  Record<'subject_id' | 'version_of' | 'document_batch_id', number>
>;
type Content = Pick<KeptFile, 'filename' | 'content_type' | 'bytes'> & Partial<Pick<KeptFile, 'id' | 'sensitive'>>;
export type Upload = {
  id: number;
  filename: string;
  content_type: string;
  size: number;
  place: Place;
  bytes?: Uint8Array;
};

/** Uploads by the secret key in their address, which is the only credential that the storage checks. */
const uploadsOf = kept((_: Directory) => new Map<string, Upload>());

/** Ends the request unless the person may store a file of this size there. Gives the file that it would replace. */
function demandPlace(c: Call, { subject_type, subject_id, version_of }: Place, size: number) {
  if (size > MOST_BYTES) refuse(413, 'This file is too large to upload.');
  if (subject_type) demandSubject(c, subject_type, subject_id ?? null);
  return version_of ? findFile(c, version_of) : undefined;
}

function keep(c: Call, content: Content, place: Place) {
  const replaced = demandPlace(c, place, content.bytes.length);
  const business = businessOf(c.var.organization);
  const given = { ...content, uploaded_by: c.var.person.name };
  const { version_of, purpose, ...where } = place;
  const file = replaced
    ? storeVersion(business, replaced, given)
    : storeFile(business, { ...given, ...where, purpose: purpose as FilePurpose });
  return c.json(showFile(c, file));
}

/** Reads a multipart request: its file with the bytes, and its text fields. */
export async function readUpload(c: Call, name = 'file') {
  const form = await c.req.formData();
  const file = form.get(name);
  if (!file || typeof file === 'string') return invalid(name, 'Field required');
  const content = {
    filename: file.name,
    content_type: file.type || 'application/octet-stream',
    bytes: new Uint8Array(await file.arrayBuffer()),
  };
  return { content, text: (field: string) => form.get(field)?.toString() };
}

/** Hands out an address at which the storage takes the bytes of the announced type, which it then adds to `upload`. */
export function expectUpload(c: Call, upload: Upload) {
  const key = randomUUID();
  uploadsOf(c.var.people).set(key, upload);
  const upload_url = new URL(`/api/storage/${key}`, c.req.url).href;
  return { upload_url, headers: {}, file_id: upload.id };
}

/** The storage accepts an upload from anybody who knows its address, without a sign-in. */
export const storageUploads = new Hono<Env>().put('/storage/:key', async (c) => {
  const upload = uploadsOf(c.var.people).get(c.req.param('key'));
  if (!upload || c.req.header('Authorization')) return c.text('AccessDenied', 403);
  if (c.req.header('Content-Type') !== upload.content_type) return c.text('SignatureDoesNotMatch', 403);
  const bytes = new Uint8Array(await c.req.arrayBuffer());
  if (bytes.length !== upload.size) return c.text('IncompleteBody', 400);
  upload.bytes = bytes;
  return c.body(null, 200);
});

export const uploads = new Hono<Env>()
  .post('/files/upload-url', async (c) => {
    const { filename, content_type, size, ...place } = await read(
      c,
      { purpose: 'string', filename: 'string', content_type: 'string', size: 'number' },
      {
        subject_type: 'string',
        subject_id: 'number',
        version_of: 'number',
        document_batch_id: 'number',
        document_kind: 'string',
      },
    );
    const replaced = demandPlace(c, place, size);
    if (replaced?.sensitive || isSensitiveKind(place.document_kind) || /\bw-?9\b/i.test(filename)) {
      refuse(409, 'This file has to be uploaded securely.', 'sensitive_upload');
    }
    const id = businessOf(c.var.organization).nextId();
    return c.json(expectUpload(c, { id, filename, content_type, size, place }));
  })
  .post('/files/:id{\\d+}/complete', (c) => {
    const all = uploadsOf(c.var.people);
    const [key, upload] = [...all].find(([, { id }]) => id === Number(c.req.param('id'))) ?? [];
    if (!key || !upload?.bytes) return refuse(409, 'Nothing has been uploaded yet.');
    all.delete(key);
    const { id, filename, content_type, bytes, place } = upload;
    return keep(c, { id, filename, content_type, bytes }, place);
  })
  .post('/files/upload-sensitive', async (c) => {
    const { content, text } = await readUpload(c);
    const texts = ['subject_type', 'document_kind'].map((field) => [field, text(field)]);
    const ids = ['subject_id', 'version_of', 'document_batch_id'].map((field) => [field, Number(text(field))]);
    const given = Object.fromEntries([...texts, ...ids].filter(([, value]) => value));
    const purpose = text('purpose') || invalid('purpose', 'Field required');
    return keep(c, { ...content, sensitive: true }, { ...given, purpose });
  });
