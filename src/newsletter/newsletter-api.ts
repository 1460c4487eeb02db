// The newsletter's requests of the operators' console.
import { API_BASE_URL, isApiConfigured } from '../lib/build-settings';
import { saveBlobToDevice } from '../lib/device/save-file';
import { apiGet, apiPost, type TokenGetter } from '../lib/requests/api';
import { holds } from '../lib/requests/holds';
import { proofHeaders } from '../lib/requests/two-step';
import { apiChange, apiCreate, apiRemove } from '../lib/requests/writes';
import { type Sparse, withDefaults } from '../lib/sparse';
import { publicOrigin } from '../lib/untrusted/token-link';
import { NOT_CONFIGURED } from './public-newsletter-api';

export type NewsletterIssue = {
  id: number;
  subject: string | null;
  /** A fragment from the rich editor, or a whole e-mail document. */
  html_body?: string | null;
  status: 'draft' | 'scheduled' | 'sending' | 'sent' | 'failed' | 'cancelled';
  scheduled_at?: string | null;
  updated_at: string;
  sent_count: number;
  failed_count: number;
  subscriber_count: number;
};

export type NewsletterRecipient = {
  id: number;
  email: string;
  status: 'pending' | 'sending' | 'sent' | 'failed' | 'skipped';
  created_at: string | null;
  sent_at?: string | null;
  failed_at?: string | null;
  error?: string | null;
};

export type NewsletterSubscriber = {
  id: number;
  email: string;
  name?: string | null;
  company?: string | null;
  status: 'pending' | 'subscribed' | 'unsubscribed';
  source: string | null;
  created_at: string | null;
  confirmed_at?: string | null;
};

export type NewsletterInvite = {
  id: number;
  label?: string | null;
  signup_url?: string | null;
  use_count: number;
  /** Null means no limit. */
  max_uses?: number | null;
  revoked_at?: string | null;
};

const EMPTY = { updated_at: '', sent_count: 0, failed_count: 0, subscriber_count: 0 };
type IssueAnswer = Sparse<NewsletterIssue, keyof typeof EMPTY>;
const issueOf = (answer: IssueAnswer): NewsletterIssue => withDefaults(answer, EMPTY);

type IssueText = { subject: string; html_body: string };

const ISSUES = '/newsletter/issues';
const SUBSCRIBERS = '/newsletter/subscribers';
const INVITES = '/newsletter/invites';

export const fetchNewsletterIssues = async (getToken: TokenGetter) =>
  (await apiGet<IssueAnswer[]>(ISSUES, getToken)).map(issueOf);

export const fetchNewsletterIssue = (id: number, getToken: TokenGetter) =>
  apiGet<IssueAnswer>(`${ISSUES}/${id}`, getToken).then(issueOf);

export const createNewsletterIssue = (body: IssueText, getToken: TokenGetter) =>
  apiCreate(ISSUES, body, getToken, {
    read: () => fetchNewsletterIssues(getToken),
    isLike: ({ subject }) => holds(subject, body.subject),
  });

export const patchNewsletterIssue = (id: number, body: IssueText, getToken: TokenGetter) =>
  apiChange<IssueAnswer>('PATCH', `${ISSUES}/${id}`, body, getToken, {
    read: () => fetchNewsletterIssue(id, getToken),
  }).then(issueOf);

export const deleteNewsletterIssue = (id: number, getToken: TokenGetter) => apiRemove(`${ISSUES}/${id}`, getToken);

export const duplicateNewsletterIssue = (id: number, getToken: TokenGetter) =>
  apiCreate<NewsletterIssue & { isCopy?: boolean }>(`${ISSUES}/${id}/duplicate`, {}, getToken, {
    async read() {
      const issues = await fetchNewsletterIssues(getToken);
      const original = issues.find((issue) => issue.id === id);
      return issues.map((issue) => ({ ...issue, isCopy: (issue.subject ?? '').includes(original?.subject ?? '') }));
    },
    isLike: ({ status }) => status === 'draft',
    shows: { isCopy: true },
  });

export const previewNewsletterIssue = (id: number, getToken: TokenGetter, body: Partial<IssueText> = {}) =>
  apiPost<IssueText & { text_body: string }>(`${ISSUES}/${id}/preview`, body, getToken);

/** A campaign that was sent can be sent again, so its status can't show whether a release without an answer arrived. */
export const releaseNewsletterIssue = (id: number, getToken: TokenGetter, body: { subscriber_ids?: number[] } = {}) =>
  apiPost<IssueAnswer>(`${ISSUES}/${id}/release`, body, getToken).then(issueOf);

type Step = { name: string; body?: object; isDone: (now: IssueAnswer) => boolean };

const takeStep = (id: number, { name, body = {}, isDone }: Step, getToken: TokenGetter) =>
  apiChange<IssueAnswer>('POST', `${ISSUES}/${id}/${name}`, body, getToken, {
    read: () => fetchNewsletterIssue(id, getToken),
    isDone,
  }).then(issueOf);

export const scheduleNewsletterIssue = (
  id: number,
  getToken: TokenGetter,
  body: { scheduled_at: string; subscriber_ids: number[] },
) =>
  takeStep(
    id,
    {
      name: 'schedule',
      body,
      isDone: ({ status, scheduled_at }) =>
        status === 'scheduled' && Date.parse(scheduled_at ?? '') === Date.parse(body.scheduled_at),
    },
    getToken,
  );

export const unscheduleNewsletterIssue = (id: number, getToken: TokenGetter) =>
  takeStep(id, { name: 'unschedule', isDone: ({ status }) => status === 'draft' }, getToken);

export const cancelNewsletterIssue = (id: number, getToken: TokenGetter) =>
  takeStep(id, { name: 'cancel', isDone: ({ status }) => status === 'cancelled' }, getToken);

export const fetchNewsletterIssueRecipients = (id: number, getToken: TokenGetter) =>
  apiGet<NewsletterRecipient[]>(`${ISSUES}/${id}/recipients`, getToken);

export async function fetchNewsletterSubscribers(getToken: TokenGetter, status = '') {
  const path = SUBSCRIBERS + (status && `?status=${encodeURIComponent(status)}`);
  const answer = await apiGet<Sparse<NewsletterSubscriber, 'email'>[]>(path, getToken);
  return answer.map((subscriber) => withDefaults(subscriber, { email: '' }));
}

/** The server sends the address a confirmation e-mail. */
export const addNewsletterSubscriber = (email: string, getToken: TokenGetter) =>
  apiPost(SUBSCRIBERS, { email }, getToken);

export const forceUnsubscribeSubscriber = (id: number, getToken: TokenGetter) =>
  apiRemove(`${SUBSCRIBERS}/${id}`, getToken, async () =>
    (await fetchNewsletterSubscribers(getToken)).some((one) => one.id === id && one.status !== 'unsubscribed'),
  );

export async function syncMailersendUnsubscribes(getToken: TokenGetter) {
  const none = { updated: 0, skipped: 0, checked: 0 };
  type Answer = Sparse<typeof none, keyof typeof none>;
  return withDefaults(await apiPost<Answer>(`${SUBSCRIBERS}/sync-mailersend`, {}, getToken), none);
}

export const fetchNewsletterInvites = async (getToken: TokenGetter) =>
  (await apiGet<Sparse<NewsletterInvite, 'use_count'>[]>(INVITES, getToken)).map((invite) =>
    withDefaults(invite, { use_count: 0 }),
  );

export const createNewsletterInvite = (body: { label?: string }, getToken: TokenGetter) =>
  apiCreate(INVITES, body, getToken, {
    read: () => fetchNewsletterInvites(getToken),
    isLike: ({ label }) => holds(label, body.label),
  });

export const revokeNewsletterInvite = (id: number, getToken: TokenGetter) =>
  apiRemove(`${INVITES}/${id}`, getToken, async () =>
    (await fetchNewsletterInvites(getToken)).some((one) => one.id === id && !one.revoked_at),
  );

/** Saves the whole subscriber list. The request is not retried after a 401. */
export async function downloadNewsletterCsv(getToken: TokenGetter) {
  if (!isApiConfigured) throw new Error(NOT_CONFIGURED);
  const answer = await fetch(`${API_BASE_URL}${SUBSCRIBERS}.csv`, {
    headers: { ...proofHeaders(), Authorization: `Bearer ${await getToken(false)}`, Accept: 'text/csv' },
  });
  if (!answer.ok) throw new Error('Could not download the subscriber list');
  await saveBlobToDevice(await answer.blob(), 'newsletter-subscribers.csv');
}

/** The address of the public signup page that people are sent. */
export const publicNewsletterUrl = (inviteCode = '') =>
  `${publicOrigin()}/newsletter${inviteCode && `?invite=${encodeURIComponent(inviteCode)}`}`;
