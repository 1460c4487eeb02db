import { Hono } from 'hono';
import type { ApiGmailAttachment, GmailMessage } from '../../../src/connections/google-api.ts';
import { type Mail, mailboxOf } from '../../demo-data/mailbox.ts';
import { XLSX } from '../../files/make-xlsx.ts';
import { type Env, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { demandGoogle } from './google.ts';

function mailOf(c: Call) {
  demandGoogle(c, 'gmail_read');
  return mailboxOf(c.var.organization);
}

const findMail = (c: Call) =>
  mailOf(c).find(({ message_id }) => message_id === c.req.param('id')) ?? refuse(404, 'This email is gone from Gmail.');

const headOf = ({ message_id, subject, sender, received_at }: Mail) => ({ message_id, subject, sender, received_at });

const attachmentsOf = (mail: Mail): Promise<ApiGmailAttachment>[] =>
  mail.files.map(async ({ name, type, bytes }, index) => ({
    ...headOf(mail),
    attachment_id: String(index),
    filename: name,
    mime_type: type,
    size: (await bytes()).length,
  }));

const TABS: Record<string, Mail['about'][]> = { bills: ['bill', 'receipt'], w9: ['w9'] };

export const gmail = new Hono<Env>()
  .basePath('/integrations/google/gmail')
  .get('/messages', (c) => {
    const recent = mailOf(c).slice(0, Number(c.req.query('limit') ?? 100));
    const messages = recent.map((mail): GmailMessage => ({ ...headOf(mail), attachment_count: mail.files.length }));
    return c.json({ messages });
  })
  .get('/messages/:id/attachments', async (c) => c.json({ attachments: await Promise.all(attachmentsOf(findMail(c))) }))
  .get('/messages/:id/attachments/:index', async (c) => {
    const file = findMail(c).files[Number(c.req.param('index'))] ?? refuse(404, 'This attachment is gone from Gmail.');
    return c.body(await file.bytes(), 200, { 'Content-Type': file.type });
  })
  .get('/attachments', async (c) => {
    const { kind = 'all', q = '' } = c.req.query();
    const words = q.toLowerCase().split(' ');
    const found = mailOf(c).filter(({ about, sender, subject, files }) => {
      const text = [sender, subject, ...files.map(({ name }) => name)].join(' ').toLowerCase();
      return (TABS[kind]?.includes(about) ?? true) && words.every((word) => text.includes(word));
    });
    const attachments = await Promise.all(found.flatMap(attachmentsOf));
    return c.json({ attachments: attachments.filter(({ mime_type }) => mime_type !== XLSX) });
  });
