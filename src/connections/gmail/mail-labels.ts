import { formatDate } from '../../lib/formats/dates';

/** The display name in a From header, or its address when there is no name. */
export const senderName = (sender: string) =>
  sender
    .replace(/<[^>]*>/, '')
    .replaceAll('"', '')
    .trim() || sender.replace(/[<>]/g, '').trim();

export const subjectText = (subject: string) => subject || '(no subject)';

export function receivedText(receivedAt: string) {
  const date = new Date(receivedAt);
  return Number.isNaN(date.getTime()) ? '' : formatDate(date.toISOString());
}
