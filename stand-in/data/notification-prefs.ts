/*
 * Keeps a list of notification settings for each person and answers whether a kind of notice is
 * wanted in the app. The list is made on first use with these channels on, and later calls return
 * the same one.
 */
import type { ApiNotificationPref } from '../../src/settings/notifications/notification-prefs.ts';
import { kept } from './kept.ts';
import type { Person } from './people.ts';

/** The events that a person can turn off, by the kind of their notice. */
const EVENTS = {
  assigned: 'Assigned work',
  approval_requested: 'Approval requested',
  approval_completed: 'Approval decided',
  invoice_overdue: 'Invoice overdue',
  payment_received: 'Invoice payment updates',
  mentioned: 'Mentioned',
  document_opened: 'Document opened',
  document_signed: 'Document signed or declined',
  invitation_accepted: 'Invitation accepted',
};

/**
 * Only the two approval events offer Slack, which starts switched off.
 */
export const prefsOf = kept((_: Person): ApiNotificationPref[] =>
  Object.entries(EVENTS).map(([key, label]) => ({
    key,
    label,
    in_app: true,
    email: true,
    ...(key.startsWith('approval') && { slack: false, channels: ['in_app', 'email', 'slack'] }),
  })),
);

/**
 * A kind that is not in the list is always wanted.
 */
export const wantsNotice = (person: Person, kind: string) =>
  prefsOf(person).find(({ key }) => key === kind)?.in_app ?? true;
