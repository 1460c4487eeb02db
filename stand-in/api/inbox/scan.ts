import { Hono } from 'hono';
import type { InboxScanStatus } from '../../../src/connections/inbox-scan-api.ts';
import { connectionsOf } from '../../data/connections.ts';
import { kept } from '../../data/kept.ts';
import type { Organization, Person } from '../../data/people.ts';
import { type Finding, findingsIn } from '../../demo-data/inbox-findings.ts';
import { type Mail, mailboxOf } from '../../demo-data/mailbox.ts';
import { businessOf } from '../../demo-data/season.ts';
import { type Env, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { demandGoogle } from '../connections/google.ts';

export type Suggestion = Finding & { id: number; mail: Mail; isOpen: boolean };
type Inbox = { enabled: boolean; startedAt?: number; scannedAt?: string; suggestions: Suggestion[] };

/** A check takes this long, so that its progress can be watched. */
const CHECK_MS = 3000;

const inboxes = kept((_: Organization) => kept((_: Person): Inbox => ({ enabled: false, suggestions: [] })));

/** The caller's inbox. A check whose time is up ends here; the first one finds all that the mailbox holds. */
export function inboxOf({ var: { organization, person } }: Call) {
  const inbox = inboxes(organization)(person);
  if (!inbox.startedAt || Date.now() < inbox.startedAt + CHECK_MS) return inbox;
  if (!inbox.scannedAt) {
    const business = businessOf(organization);
    const findings = findingsIn(business);
    inbox.suggestions = mailboxOf(organization).flatMap((mail) =>
      (findings[mail.message_id] ?? []).map((finding) => ({ ...finding, id: business.nextId(), mail, isOpen: true })),
    );
  }
  inbox.scannedAt = new Date(inbox.startedAt + CHECK_MS).toISOString();
  inbox.startedAt = undefined;
  return inbox;
}

export function scanStatus(c: Call): InboxScanStatus {
  const { enabled, startedAt, scannedAt } = inboxOf(c);
  const gmail_read = connectionsOf(c.var.organization).google(c.var.person).has('gmail_read');
  const progress = startedAt ? (Date.now() - startedAt) / CHECK_MS : 0;
  const total = progress > 0.1 ? mailboxOf(c.var.organization).length : 0;
  return {
    ...{ enabled, gmail_read, running: Boolean(startedAt), scanned_at: scannedAt ?? null },
    ...{ total, done: Math.floor(total * progress) },
    error: enabled && !gmail_read ? 'Plovrin may no longer read your email.' : null,
  };
}

export const inboxScan = new Hono<Env>()
  .get('/inbox/scan', (c) => c.json(scanStatus(c)))
  .put('/inbox/scan', async (c) => {
    const { enabled } = await read(c, { enabled: 'boolean' });
    if (enabled) demandGoogle(c, 'gmail_read');
    Object.assign(inboxOf(c), { enabled, startedAt: enabled ? Date.now() : undefined });
    return c.json(scanStatus(c));
  })
  .post('/inbox/scan/run', (c) => {
    demandGoogle(c, 'gmail_read');
    const inbox = inboxOf(c);
    if (!inbox.enabled) refuse(409, 'Turn suggestions on first.');
    inbox.startedAt ??= Date.now();
    return c.json(scanStatus(c));
  });
