/*
 * Reports and switches whether a person's mail is used for suggestions. Both routes answer through
 * scanOf, which joins the organization's set of people with the Google connection, so the answer
 * to a write is read back from the state just changed.
 */
import { Hono } from 'hono';
import type { InboxScanStatus } from '../../src/connections/inbox-scan-api.ts';
import { connectionsOf } from '../data/connections.ts';
import { kept } from '../data/kept.ts';
import type { Organization, Person } from '../data/people.ts';
import { type Env, read } from '../routing/answers.ts';
import type { Call } from '../routing/records.ts';
import { demandGoogle } from './connections/google.ts';

/** The people who have turned on suggestions from their e-mail. */
const scannedOf = kept((_: Organization) => new Set<Person>());

function scanOf({ var: { organization, person } }: Call): InboxScanStatus {
  const gmail_read = connectionsOf(organization).google(person).has('gmail_read');
  // The person's choice stays in the set while Gmail access is missing, so enabled turns true
  // again once the access is back.
  return { enabled: gmail_read && scannedOf(organization).has(person), gmail_read, running: false, done: 0, total: 0 };
}

export const inboxScan = new Hono<Env>()
  .get('/inbox/scan', (c) => c.json(scanOf(c)))
  .put('/inbox/scan', async (c) => {
    const { enabled } = await read(c, { enabled: 'boolean' });
    if (enabled) demandGoogle(c, 'gmail_read');
    scannedOf(c.var.organization)[enabled ? 'add' : 'delete'](c.var.person);
    return c.json(scanOf(c));
  });
