/*
 * Reads the audit log and words its entries for the list. Server entries and sample entries have
 * different field names, and each kind has its own function that turns it into an `AuditLine`. The
 * server's times are made relative, with the original text kept as the hint; sample times are
 * shown as they stand.
 */
import { clockFormat } from '../../lib/formats/dates';
import { joinParts } from '../../lib/formats/names';
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { actorVia } from '../../records/page/activity';
import type { AuditEntry } from '../../state/data';

export const AUDIT_LOG_FILTERS = [
  { id: 'all', label: 'All events' },
  { id: 'sensitive', label: 'Sensitive documents' },
] as const;
export type AuditLogFilter = (typeof AUDIT_LOG_FILTERS)[number]['id'];

type Values = { before?: string | null; after?: string | null };
export type ApiAuditEntry = Values & {
  id: number;
  at: string;
  actor: string | null;
  source?: string | null;
  action: string | null;
  object_type?: string | null;
  object_label?: string | null;
};

/** An entry as the list shows it. `hint` is the exact time. */
export type AuditLine = { id: number | string; action: string; when: string; hint?: string; detail: string };

export const listAuditLog = (filter: AuditLogFilter, getToken: TokenGetter) =>
  apiGet<ApiAuditEntry[]>(filter === 'all' ? '/audit-log' : '/audit-log?category=sensitive', getToken);

const fullDate = clockFormat(undefined, { month: 'short', day: 'numeric', year: 'numeric' });

/** Unlike `timeAgo`, this rounds to the nearest unit, always names the year, and keeps a text that is no time. */
export function auditTime(at: string, now = Date.now()) {
  const time = Date.parse(at);
  if (Number.isNaN(time)) return at;
  // Each unit is rounded from the one before, not from the milliseconds: 1420 minutes give 24
  // hours, which give 1 day.
  const minutes = Math.round((now - time) / 60_000);
  // A time slightly ahead of this clock gives a negative count and also reads "Just now".
  if (minutes < 60) return minutes < 1 ? 'Just now' : `${minutes}m ago`;
  const hours = Math.round(minutes / 60);
  if (hours < 24) return `${hours}h ago`;
  const days = Math.round(hours / 24);
  // Six days is the longest relative text; from seven rounded days on, the date is written out.
  if (days < 7) return days === 1 ? 'Yesterday' : `${days}d ago`;
  return fullDate(new Date(time));
}

/**
 * One missing side becomes a dash, as in "— → Finance". With both missing the result is empty and
 * adds no part to the detail.
 */
const changeOf = ({ before, after }: Values) => (before || after) && joinParts([before || '—', after || '—'], ' → ');

export const serverLine = (entry: ApiAuditEntry, filter: AuditLogFilter): AuditLine => ({
  id: entry.id,
  action: entry.action ?? '',
  when: auditTime(entry.at),
  hint: entry.at,
  detail: joinParts([
    actorVia(entry.actor ?? '', entry.source ?? ''),
    entry.object_type,
    entry.object_label,
    filter === 'sensitive' ? entry.after : changeOf(entry),
  ]),
});

export function localLine(entry: AuditEntry): AuditLine {
  const subject = [actorVia(entry.actor, entry.source), entry.objectType, entry.objectLabel].join(' · ');
  return { id: entry.id, action: entry.action, when: entry.at, detail: joinParts([subject, changeOf(entry)]) };
}
