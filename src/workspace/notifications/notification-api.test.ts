/*
 * Checks which link field a subject type and id turn into, and that a missing id or an unknown
 * type gives none.
 */
import { expect, it } from 'vitest';
import { notificationFromApi } from './notification-api';

const notice = { id: 1, kind: 'mention', title: '', body: '', read: false, created_at: '2026-03-07T12:00:00Z' };

it.each([
  ['work', 7, { workId: 'live-7' }],
  ['bill', 7, { billId: 'live-7' }],
  ['invoice', 7, { invoiceId: 'live-7' }],
  ['company', 7, { companyId: 'live-7' }],
  ['file', 7, { documentId: 7 }],
  ['expense_report', 7, { expenseReportId: 7 }],
  ['chat_conversation', 7, { chatConversationId: 7 }],
  ['chat_thread', 7, { chatThreadId: 7 }],
  ['work', null, {}],
  ['something newer', 7, {}],
  [undefined, 7, {}],
])('a notice about %s %s opens %j', (subject_type, subject_id, opens) => {
  // Taking the other fields off by name leaves only the links in `subject`, so a wrong extra link
  // fails the comparison. The five minutes between the two times give "5m ago".
  const { id, kind, title, body, at, createdAt, read, subjectType, ...subject } = notificationFromApi(
    { ...notice, subject_type, subject_id },
    new Date('2026-03-07T12:05:00Z'),
  );
  expect([id, at, subjectType, subject]).toEqual(['1', '5m ago', subject_type, opens]);
});
