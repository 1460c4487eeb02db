// The newsletter's requests that need no sign-in. The console's requests stand in newsletter-api.ts.

import { isApiConfigured } from '../lib/build-settings';
import { send } from '../lib/requests/api';
import { ApiError } from '../lib/requests/api-error';
import { type Sparse, withDefaults } from '../lib/sparse';

export type PublicNewsletterIssue = {
  id: number;
  subject: string;
  excerpt: string;
  released_at: string;
  html_body?: string | null;
};

export const NOT_CONFIGURED = 'API is not configured';

/** Sends no bearer token and no client headers. With a `body`, the request is a POST. */
async function publicNewsletterRequest<T>(path: string, body?: object): Promise<T> {
  if (!isApiConfigured) throw new Error(NOT_CONFIGURED);
  const answer = await send(path, {
    cache: 'default',
    method: body ? 'POST' : 'GET',
    headers: { Accept: 'application/json', ...(body && { 'Content-Type': 'application/json' }) },
    body: body && JSON.stringify(body),
  });
  if (answer.ok) return answer.status === 204 ? (undefined as T) : answer.json();
  const detail: unknown = (await answer.json().catch(() => null))?.detail;
  const reason = typeof detail === 'string' ? detail : answer.statusText;
  throw new ApiError(answer.status, reason || `Request failed (${answer.status})`);
}

/** The text that a public page shows for a failed request. */
export const failureText = (failure: unknown, fallback = 'Something went wrong') =>
  (failure instanceof Error && failure.message) || fallback;

type Subscription = { email: string; name: string; company: string; inviteCode?: string };

export const subscribeNewsletter = ({ email, name, company, inviteCode = '' }: Subscription) =>
  publicNewsletterRequest<unknown>('/newsletter/subscribe', { email, name, company, invite_code: inviteCode });

export const confirmNewsletter = (token: string) =>
  publicNewsletterRequest<{ ok: boolean; status: string }>(`/newsletter/confirm?token=${encodeURIComponent(token)}`);

export const fetchNewsletterUnsubscribeStatus = (token: string) =>
  publicNewsletterRequest<{ status: string }>(`/newsletter/unsubscribe/status?token=${encodeURIComponent(token)}`);

type Leaving = { token: string; reason: string; details?: string };

export const unsubscribeNewsletterWithReason = ({ token, reason, details = '' }: Leaving) =>
  publicNewsletterRequest<{ status: string }>('/newsletter/unsubscribe', { token, reason, details });

const ISSUES = '/newsletter/public/issues';
const NO_TEXTS = { subject: 'Product update', excerpt: '', released_at: '' };
type IssueAnswer = Sparse<PublicNewsletterIssue, keyof typeof NO_TEXTS>;
const issueOf = (answer: IssueAnswer): PublicNewsletterIssue => withDefaults(answer, NO_TEXTS);

export const fetchPublicNewsletterIssues = async () =>
  isApiConfigured ? (await publicNewsletterRequest<IssueAnswer[]>(ISSUES)).map(issueOf) : [];

export const fetchPublicNewsletterIssue = async (id: number) =>
  issueOf(await publicNewsletterRequest<IssueAnswer>(`${ISSUES}/${id}`));
