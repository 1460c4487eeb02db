/*
 * Keeps each person's inbox state and plays a check of the mailbox without a timer. Starting a
 * check only notes the time in startedAt; whichever request comes first after CHECK_MS finishes it
 * inside inboxOf, which turns unread mails into suggestions. Code that needs the state therefore
 * goes through inboxOf and not through inboxes, or it would miss a check that is due. scanStatus
 * derives the progress from the same start time.
 */
import { Hono } from 'hono';
import type { InboxScanStatus } from '../../../src/connections/inbox-scan-api.ts';
import { connectionsOf } from '../../data/connections.ts';
import { kept } from '../../data/kept.ts';
import type { Organization, Person } from '../../data/people.ts';
import { type Finding, findingsIn, laterMails } from '../../demo-data/inbox-findings.ts';
import { type Mail, mailboxOf } from '../../demo-data/mailbox.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { demandGoogle } from '../connections/google.ts';

export type Suggestion = Finding & { id: number; mail: Mail; isOpen: boolean };
type Inbox = {
  enabled: boolean;
  startedAt?: number;
  scannedAt?: string;
  suggestions: Suggestion[];
  /** The mails that the next check will read. */
  unread: Mail[];
  /** The addresses and domains whose mail suggests nothing. */
  muted: Set<string>;
};

/** A check takes this long, so that its progress can be watched. */
const CHECK_MS = 3000;

const inboxes = kept((organization: Organization) =>
  kept((_: Person): Inbox => ({ enabled: false, suggestions: [], unread: mailboxOf(organization), muted: new Set() })),
);

/**
 * A sender without angle brackets is taken whole as the address. If there is no @, indexOf gives
 * -1 and the domain equals the address.
 */
export function senderOf({ sender }: Mail) {
  const address = /<(.+)>/.exec(sender)?.[1] ?? sender;
  return { address, domain: address.slice(address.indexOf('@') + 1) };
}

/** The caller's inbox. A check whose time is up ends here. The first one reads the mailbox, the second the later mails. */
export function inboxOf({ var: { organization, person } }: Call) {
  const inbox = inboxes(organization)(person);
  if (!inbox.startedAt || Date.now() < inbox.startedAt + CHECK_MS) return inbox;
  const business = businessOf(organization);
  const findings = findingsIn(business);
  // Mails from a muted address or domain are dropped here for good, because the unread list is
  // replaced below. A mail without findings adds nothing, and one with several adds a suggestion
  // for each.
  const found = inbox.unread
    .filter((mail) => !Object.values(senderOf(mail)).some((name) => inbox.muted.has(name)))
    .flatMap((mail) =>
      (findings[mail.message_id] ?? []).map((finding) => ({ ...finding, id: business.nextId(), mail, isOpen: true })),
    );
  inbox.suggestions.unshift(...found);
  // Has to run before scannedAt is set, since an empty scannedAt is what marks the first check.
  inbox.unread = inbox.scannedAt ? [] : laterMails();
  // Uses the moment the check was due to end, not the moment somebody looked: started at 12:00:00
  // and read at 12:05:00, it says 12:00:03.
  inbox.scannedAt = new Date(inbox.startedAt + CHECK_MS).toISOString();
  inbox.startedAt = undefined;
  return inbox;
}

export function scanStatus(c: Call): InboxScanStatus {
  const { enabled, startedAt, scannedAt, unread } = inboxOf(c);
  const gmail_read = connectionsOf(c.var.organization).google(c.var.person).has('gmail_read');
  // During the first tenth of a check, 300 ms, the total stays 0. Halfway through five mails, done
  // is floor(5 * 0.5) = 2.
  const progress = startedAt ? (Date.now() - startedAt) / CHECK_MS : 0;
  const total = progress > 0.1 ? unread.length : 0;
  return {
    enabled,
    gmail_read,
    running: Boolean(startedAt),
    scanned_at: scannedAt ?? null,
    total,
    done: Math.floor(total * progress),
    error: enabled && !gmail_read ? 'Plovrin may no longer read your email.' : null,
  };
}

export const inboxScan = new Hono<Env>()
  .get('/inbox/scan', (c) => c.json(scanStatus(c)))
  .put('/inbox/scan', async (c) => {
    const { enabled } = await read(c, { enabled: 'boolean' });
    if (enabled) demandGoogle(c, 'gmail_read');
    // inboxOf first finishes a check that is due, so its findings are not lost when startedAt is
    // overwritten. Turning suggestions off drops a running check but leaves its mails unread for
    // the next one.
    Object.assign(inboxOf(c), { enabled, startedAt: enabled ? Date.now() : undefined });
    return c.json(scanStatus(c));
  })
  .post('/inbox/scan/run', (c) => {
    demandGoogle(c, 'gmail_read');
    const inbox = inboxOf(c);
    if (!inbox.enabled) refuse(409, 'Turn suggestions on first.');
    // A check that is already running keeps its start time, so asking again does not prolong it.
    inbox.startedAt ??= Date.now();
    return c.json(scanStatus(c));
  });
