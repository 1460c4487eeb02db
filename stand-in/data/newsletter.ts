import type { Context } from 'hono';
import type {
  NewsletterInvite,
  NewsletterIssue,
  NewsletterRecipient,
  NewsletterSubscriber,
} from '../../src/newsletter/newsletter-api.ts';
import { RELEASED_ISSUES } from '../demo-data/newsletter-issues.ts';
import { demoDeliveries, demoSubscribers } from '../demo-data/subscribers.ts';
import { type Env, invalid } from '../routing/answers.ts';
import { kept } from './kept.ts';
import type { Directory } from './people.ts';

/** A campaign is public once it has `released_at`. */
export type Issue = NewsletterIssue & { released_at: string | null; recipients: NewsletterRecipient[] };
type Subscriber = NewsletterSubscriber & { confirmToken: string; leaveToken: string };
type Invite = NewsletterInvite & { code: string };

/** The newsletter belongs to the platform, not to an organization. New records take `++lastId`. */
export const newsletterOf = kept((_: Directory) => ({
  lastId: 100,
  issues: RELEASED_ISSUES.map(
    (issue): Issue => ({
      ...issue,
      status: 'sent',
      scheduled_at: null,
      updated_at: issue.released_at,
      ...demoDeliveries(issue.released_at),
    }),
  ),
  subscribers: demoSubscribers(),
  invites: [] as Invite[],
}));

type Joining = Pick<Subscriber, 'email' | 'name' | 'company' | 'source'>;

/** Puts an address on the list as pending and mails it the confirmation link. A subscribed address stays as it is. */
export function askToConfirm(c: Context<Env>, joining: Joining) {
  const email = joining.email.trim().toLowerCase();
  if (!/^\S+@\S+$/.test(email)) invalid('email', 'value is not a valid email address');
  const newsletter = newsletterOf(c.var.people);
  const known = newsletter.subscribers.find((one) => one.email === email);
  if (known?.status === 'subscribed') return;
  const pending = { ...joining, email, status: 'pending', confirmToken: crypto.randomUUID() } as const;
  if (known) Object.assign(known, pending);
  else {
    const created_at = new Date().toISOString();
    newsletter.subscribers.unshift({
      ...pending,
      id: ++newsletter.lastId,
      created_at,
      leaveToken: crypto.randomUUID(),
    });
  }
  const link = new URL(`/newsletter/confirm/?token=${pending.confirmToken}`, c.req.url).href;
  c.var.messages.send(email, 'Confirm your subscription', link);
}
