export const DAY_MS = 86_400_000;

/** The YYYY-MM-DD part of a date or timestamp string, without any time zone conversion. */
export function isoDay(text?: string | null): string | undefined {
  const day = text?.slice(0, 10);
  return day && /^\d{4}-\d{2}-\d{2}$/.test(day) ? day : undefined;
}

/** The whole days from `from` to `to`, negative when `to` is earlier. Counted in UTC, where every day has 24 hours. */
export const daysBetween = (from: string, to: string) => Math.round((Date.parse(to) - Date.parse(from)) / DAY_MS);

/** Says how soon something is due, in days from today. */
export function dueInLabel(days: number): string {
  if (days < 0) return days === -1 ? '1 day overdue' : `${-days} days overdue`;
  if (days === 0) return 'Due today';
  return days === 1 ? 'Due tomorrow' : `Due in ${days} days`;
}

export type DueTone = 'neutral' | 'warning' | 'danger';

export function dueTone(days?: number): DueTone {
  if (days === undefined || days > 7) return 'neutral';
  return days < 0 ? 'danger' : 'warning';
}
