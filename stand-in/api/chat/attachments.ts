import { Hono } from 'hono';
import { chatOf, demandOpen, findConversation, seatOf } from '../../chat/access.ts';
import type { Attachment } from '../../chat/store.ts';
import { type Env, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { downloadAddress } from '../files/downloads.ts';
import { expectUpload, type Upload } from '../files/uploads.ts';

export const showAttachment = ({ id, filename, content_type, size }: Attachment) => ({
  id,
  filename,
  content_type,
  size,
});

/** Finds an uploaded file in a conversation of the caller, by default the one in the path. */
export function findAttachment(c: Call, id = Number(c.req.param('id'))) {
  const attachment = chatOf(c.var.organization).attachments.find((one) => one.id === id);
  if (!attachment?.content.bytes) return refuse(404, 'This file has not been uploaded.');
  seatOf(c, attachment.conversation);
  return { ...attachment, bytes: attachment.content.bytes };
}

export const attachments = new Hono<Env>()
  .post('/chat/conversations/:id{\\d+}/attachments', async (c) => {
    const conversation = findConversation(c);
    demandOpen(conversation);
    const given = await read(c, { filename: 'string', content_type: 'string', size: 'number' });
    const chat = chatOf(c.var.organization);
    const file = { ...given, id: chat.nextId() };
    const upload: Upload = { ...file, place: { purpose: 'chat' } };
    chat.attachments.push({ ...file, conversation, content: upload });
    return c.json(expectUpload(c, upload));
  })
  .post('/chat/attachments/:id{\\d+}/complete', (c) => c.json(showAttachment(findAttachment(c))))
  .get('/chat/attachments/:id{\\d+}/url', (c) => c.json({ url: downloadAddress(c, findAttachment(c)) }));
