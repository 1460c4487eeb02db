import { clockFormat } from './dates';

const monthDay = clockFormat('en-US', { month: 'short', day: 'numeric' });
const monthDayYear = clockFormat('en-US', { month: 'short', day: 'numeric', year: 'numeric' });

/** Formats a time as "3h ago" or "Yesterday", or as a date after a week. "Yesterday" goes by elapsed hours. */
export function timeAgo(time?: string | null, now = new Date()): string {
  if (!time) return 'Never';
  const date = new Date(time);
  if (Number.isNaN(date.getTime())) return 'Unknown';
  const minutes = Math.floor((now.getTime() - date.getTime()) / 60_000);
  if (minutes < 1) return 'Just now';
  if (minutes < 60) return `${minutes}m ago`;
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return `${hours}h ago`;
  const days = Math.floor(hours / 24);
  if (days === 1) return 'Yesterday';
  if (days < 7) return `${days}d ago`;
  return (date.getFullYear() === now.getFullYear() ? monthDay : monthDayYear)(date);
}
