import type { Context } from 'hono';
import type { ApiAuditEntry } from '../../src/settings/audit/audit-log.ts';
import { moment } from '../demo-data/days.ts';
import type { Env } from '../routing/answers.ts';
import { kept } from './kept.ts';
import type { Organization, Person } from './people.ts';

type Deed = Omit<ApiAuditEntry, 'id' | 'at' | 'actor'> & { isSensitive?: boolean };

/** An organization's audit log, newest first. The demo business starts with the invitations of its team. */
export const auditLogOf = kept(({ established, members }: Organization): (ApiAuditEntry & Deed)[] => {
  const [founder, ...others] = established ? members : [];
  return others
    .map(([{ email }, role], index) => ({
      id: index + 1,
      at: moment(index * 9 - 120),
      actor: founder?.[0].name ?? '',
      action: 'Member invited',
      object_type: 'Member',
      object_label: email,
      after: role,
    }))
    .reverse();
});

export function addToAuditLog(organization: Organization, actor: Person, deed: Deed) {
  const log = auditLogOf(organization);
  log.unshift({ id: log.length + 1, at: new Date().toISOString(), actor: actor.name, ...deed });
}

const audited = new WeakSet<Context<Env>>();
export const isAudited = (c: Context<Env>) => audited.has(c);

/** Logs a request in the route's own words, in place of the entry that `auditWrites` would make. */
export function audit(c: Context<Env>, deed: Deed) {
  audited.add(c);
  addToAuditLog(c.var.organization, c.var.person, deed);
}

/** Showing one document takes several requests, so a repeat within a minute is not logged again. */
export function auditSensitive(c: Context<Env>, action: string, filename: string) {
  const [last] = auditLogOf(c.var.organization);
  const isRepeat = last?.action === action && last.object_label === filename && last.actor === c.var.person.name;
  if (isRepeat && Date.now() - Date.parse(last.at) < 60_000) return;
  audit(c, { action, object_type: 'Document', object_label: filename, isSensitive: true });
}
