import { randomUUID } from 'node:crypto';
import { Hono } from 'hono';
import type { OfficeEditorConfig } from '../../../src/files/office/docs-api.ts';
import type { Business } from '../../data/business.ts';
import { kept } from '../../data/kept.ts';
import type { Directory } from '../../data/people.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { findFile, findReadable, showFile } from '../../files/access.ts';
import { DOCX, docx } from '../../files/make-docx.ts';
import { type Mark, readText, stamp } from '../../files/pages.ts';
import { type KeptFile, storeVersion } from '../../files/store.ts';
import { type Env, invalid, isObject, readBody, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';

/** The files that are open for editing, by the secret key in the editor's callback address. */
const sessionsOf = kept((_: Directory) => new Map<string, KeptFile>());
/** What has been typed into a file's editor and not been saved yet. */
const unsaved = new WeakMap<KeptFile, string>();

/** What the stand-in's office editor needs to open a file. It edits the file's plain text. */
export async function editorConfig(c: Call, file: KeptFile, mode: string | undefined): Promise<OfficeEditorConfig> {
  const token = randomUUID();
  if (mode !== 'view') sessionsOf(c.var.people).set(token, file);
  return {
    documentServerApiScript: new URL('/stand-in/outside.js', c.req.url).href,
    document: { title: file.filename, text: await readText(file.bytes) },
    documentType: 'word',
    editorConfig: { mode, callbackUrl: new URL(`/api/office/${token}`, c.req.url).href },
    token,
  };
}

/** Stores what was typed as the next version. Gives nothing when nothing was typed. */
export function saveTyped(business: Business, file: KeptFile, uploaded_by: string): KeptFile | undefined {
  const text = unsaved.get(file);
  if (text === undefined) return undefined;
  unsaved.delete(file);
  const filename = file.filename.replace(/\.(doc|pdf)$/i, '.docx');
  return storeVersion(business, file, { bytes: docx(text.split('\n')), content_type: DOCX, filename, uploaded_by });
}

/** The editor reports its text without a sign-in, as a document server would. */
export const officeCallback = new Hono<Env>().put('/office/:key', async (c) => {
  const file = sessionsOf(c.var.people).get(c.req.param('key')) ?? refuse(403, 'This file is not open for editing.');
  unsaved.set(file, await c.req.text());
  return c.body(null, 204);
});

function readMarks(boxes: unknown, field: string): Mark[] {
  if (!Array.isArray(boxes) || !boxes.every(isObject)) return invalid(field, 'Input should be a valid list');
  return boxes.map((box) => {
    const number = (name: string) => {
      const value = box[name];
      return typeof value === 'number' && value >= 0 ? value : invalid(name, 'Input should be a valid number');
    };
    const cover = {
      page: number('page'),
      x: number('x'),
      y: number('y'),
      width: number('width'),
      height: number('height'),
    };
    if (field !== 'texts') return cover;
    const style = {
      font: String(box.font),
      font_size: number('font_size'),
      color: String(box.color),
      bold: box.bold === true,
    };
    return { ...cover, value: String(box.text), style };
  });
}

function demandNotVoid(file: KeptFile) {
  if (file.signature_status === 'voided') refuse(409, 'A void document can’t be edited.');
}

export const editing = new Hono<Env>()
  .get('/files/editor-status', (c) => c.json({ available: true }))
  .get('/files/:id{\\d+}/editor-config', async (c) => {
    const file = findFile(c);
    const mode = c.req.query('mode');
    if (file.sensitive) refuse(403, 'A sensitive document can’t be opened in the editor.', 'sensitive_document');
    if (mode !== 'view') demandNotVoid(file);
    return c.json(await editorConfig(c, file, mode));
  })
  .post('/files/:id{\\d+}/editor-forcesave', (c) => {
    saveTyped(businessOf(c.var.organization), findFile(c), c.var.person.name);
    return c.json({});
  })
  .post('/files/:id{\\d+}/pdf-edit', async (c) => {
    const file = findReadable(c);
    demandNotVoid(file);
    const { covers, texts } = await readBody(c);
    const marks = [...readMarks(covers, 'covers'), ...readMarks(texts, 'texts')];
    if (marks.length === 0) refuse(422, 'There is nothing to write into the document.');
    const version = { bytes: await stamp(file.bytes, marks), uploaded_by: c.var.person.name };
    return c.json(showFile(c, storeVersion(businessOf(c.var.organization), file, version)));
  });
