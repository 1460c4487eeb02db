import { Hono } from 'hono';
import { auditSensitive } from '../../data/audit.ts';
import { forget } from '../../data/business.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import {
  demandSensitiveAccess,
  demandSubject,
  findFile,
  isLogo,
  mayDelete,
  maySee,
  showFile,
  showInLibrary,
} from '../../files/access.ts';
import { addActivity, filesOf, isSensitiveKind, type KeptFile, latestFiles, versionsOf } from '../../files/store.ts';
import { type Env, invalid, read, refuse } from '../../routing/answers.ts';
import { type Call, isOpenTo, sharingOf } from '../../routing/records.ts';
import { voidRequestOf } from '../../signatures/requests.ts';

const PURPOSES = { company: 'contract', work: 'work_attachment', invoice: 'attachment' } as const;

/** Changes all versions of a document, notes that in its history, and answers with the file. */
function change(c: Call, file: KeptFile, changes: Partial<KeptFile>, label: string, detail: string | null = null) {
  const business = businessOf(c.var.organization);
  for (const version of versionsOf(business, file)) Object.assign(version, changes);
  addActivity(business, file, label, { actor: c.var.person.name, detail });
  return c.json(showFile(c, file));
}

export const library = new Hono<Env>()
  .get('/files/library', (c) => {
    const listed = latestFiles(businessOf(c.var.organization)).filter((file) => !isLogo(file) && maySee(c, file));
    return c.json(listed.map((file) => showInLibrary(c, file)));
  })
  .get('/files', (c) => {
    const { subject_type = '', subject_id } = c.req.query();
    const { record } = demandSubject(c, subject_type, Number(subject_id));
    const listed = filesOf(businessOf(c.var.organization), subject_type, record.id).filter((file) => maySee(c, file));
    return c.json(listed.map((file) => showFile(c, file)));
  })
  .get('/files/batches/:id{\\d+}', (c) => {
    const batch = businessOf(c.var.organization).documentBatches.find(({ id }) => id === Number(c.req.param('id')));
    if (!batch || !isOpenTo(batch, c.var.person)) return refuse(404, 'This batch is not shared with you.');
    return c.json({ id: batch.id, name: batch.name, ...sharingOf(batch) });
  })
  .get('/files/:id{\\d+}/versions', (c) =>
    c.json(versionsOf(businessOf(c.var.organization), findFile(c)).map((file) => showFile(c, file))),
  )
  .get('/files/:id{\\d+}/activity', (c) => c.json(findFile(c).activity))
  .delete('/files/:id{\\d+}', (c) => {
    const file = findFile(c);
    if (!mayDelete(c, file)) refuse(403, 'Only its uploader or an administrator can delete a document.');
    const business = businessOf(c.var.organization);
    for (const { id } of versionsOf(business, file)) forget(business, id);
    return c.body(null, 204);
  })
  .patch('/files/:id{\\d+}', async (c) => {
    const filename = (await read(c, { filename: 'string' })).filename.trim();
    if (!filename) invalid('filename', 'Value error, a name is needed');
    const file = findFile(c);
    file.filename = filename;
    return change(c, file, {}, 'Renamed', filename);
  })
  .put('/files/:id{\\d+}/document-kind', async (c) => {
    const { document_kind: kind } = await read(c, {}, { document_kind: 'string' });
    const document_kind = kind && kind !== 'none' ? kind : null;
    const file = findFile(c);
    return change(
      c,
      file,
      { document_kind, sensitive: file.sensitive || isSensitiveKind(document_kind) },
      'Kind changed',
    );
  })
  .put('/files/:id{\\d+}/sensitive', async (c) => {
    const { sensitive } = await read(c, { sensitive: 'boolean' });
    const file = findFile(c);
    if (!sensitive) {
      demandSensitiveAccess(c);
      if (isSensitiveKind(file.document_kind)) refuse(409, 'A document of this kind is always sensitive.');
    }
    const what = sensitive ? 'Marked as sensitive' : 'No longer marked as sensitive';
    const answer = change(c, file, { sensitive }, what);
    auditSensitive(c, what, file.filename);
    return answer;
  })
  .post('/files/:id{\\d+}/attach', async (c) => {
    const subject = await read(c, { subject_type: 'string', subject_id: 'number' });
    const file = findFile(c);
    const purpose = Object.entries(PURPOSES).find(([type]) => type === subject.subject_type)?.[1];
    if (!purpose) return invalid('subject_type', "Input should be 'company', 'work' or 'invoice'");
    if (file.subject_type) refuse(409, 'This document is connected already.');
    const { label } = demandSubject(c, subject.subject_type, subject.subject_id);
    return change(c, file, { ...subject, purpose }, 'Connected', label);
  })
  .post('/files/:id{\\d+}/void', (c) => {
    const file = findFile(c);
    if (file.signature_status === 'voided') refuse(409, 'This document is void already.');
    voidRequestOf(businessOf(c.var.organization), file);
    file.signature_status = 'voided';
    return change(c, file, {}, 'Voided');
  });
