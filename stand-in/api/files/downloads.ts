import { randomUUID } from 'node:crypto';
import { type Context, Hono } from 'hono';
import { kept } from '../../data/kept.ts';
import type { Directory } from '../../data/people.ts';
import { findFile, findReadable } from '../../files/access.ts';
import { sendBytes } from '../../files/make-pdf.ts';
import { pageCount, pagePicture } from '../../files/pages.ts';
import type { KeptFile } from '../../files/store.ts';
import { type Env, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';

type Download = Pick<KeptFile, 'content_type' | 'bytes'>;

/** Files by the secret key in their download address. */
const downloadsOf = kept((_: Directory) => new Map<string, Download>());

/**
 * Responds with a file, and marks none as an attachment: nobody promises that a storage does. A real one has an origin
 * of its own; the sandbox gives this one's pages one too. Browsers show no PDF inside a sandbox.
 */
const sendFile = (c: Context, { content_type, bytes }: Download) =>
  sendBytes(
    c,
    bytes,
    content_type,
    content_type === 'application/pdf' ? {} : { 'Content-Security-Policy': 'sandbox allow-downloads' },
  );

/** An address at which anybody can get the file, without a sign-in. */
export function downloadAddress(c: Call, file: Download) {
  const key = randomUUID();
  downloadsOf(c.var.people).set(key, file);
  return new URL(`/api/storage/${key}`, c.req.url).href;
}

export const storageDownloads = new Hono<Env>().get('/storage/:key', (c) => {
  const file = downloadsOf(c.var.people).get(c.req.param('key'));
  return file ? sendFile(c, file) : c.text('AccessDenied', 403);
});

export const downloads = new Hono<Env>()
  .get('/files/:id{\\d+}/download-url', (c) => {
    const file = findFile(c);
    if (file.sensitive) refuse(403, 'This document is only handed out through the API.', 'sensitive_document');
    return c.json({ url: downloadAddress(c, file) });
  })
  .get('/files/:id{\\d+}/content', (c) => sendFile(c, findReadable(c)))
  .get('/files/:id{\\d+}/page-info', async (c) => c.json({ page_count: await pageCount(findReadable(c).bytes) }))
  .get('/files/:id{\\d+}/pages/:index{\\d+}', async (c) =>
    sendBytes(c, await pagePicture(findReadable(c).bytes, Number(c.req.param('index'))), 'image/png'),
  );
