/*
 * Holds the rules and wording of push notices apart from the screens: the options to choose from,
 * the step from the form's choice to a request's audience, the check of links, and sentences about
 * devices and results. The functions keep no state.
 */
import { pluralize } from '../../lib/formats/plural';
import { readUrl } from '../../lib/untrusted/safe-link';
import type { Audience, DeviceCounts, FoundOrganization, PushPlatform, PushResult } from './push-api';

export const PUSH_TARGETS = [
  { value: 'user', label: 'One person' },
  { value: 'organization', label: 'An organization' },
  { value: 'everyone', label: 'Everyone' },
] as const;

/**
 * This order is also the order in which describeDevices names the devices.
 */
export const PUSH_PLATFORMS = [
  { value: 'ios', label: 'iOS' },
  { value: 'android', label: 'Android' },
  { value: 'browser', label: 'Browser' },
] as const;

/** The phone apps take this link as the request to offer the newest published version. */
export const UPDATE_LINK = '/app?update=1';

/** What the form holds about who gets a notice. */
export type AudienceChoice = {
  target: Audience['target'];
  email: string;
  organization: FoundOrganization | null;
  platforms: PushPlatform[];
};

/**
 * Null means that the choice is not complete: no platform, a blank e-mail or no organization
 * picked. Fields left over from another target are not passed on.
 */
export function buildAudience({ target, email, organization, platforms }: AudienceChoice): Audience | null {
  if (platforms.length === 0) return null;
  if (target === 'user') return email.trim() ? { target, email: email.trim(), platforms } : null;
  if (target === 'organization') return organization && { target, organization_id: organization.id, platforms };
  return { target, platforms };
}

/** The link is also resolved, because browsers read "/\host" as the address of another site. */
export function isPageOfSite(link: string) {
  // The reserved ending .invalid belongs to no real site, so a link has this origin only when it
  // is relative to the base.
  const site = 'https://this-site.invalid';
  // The pattern demands one leading slash, which rules out "app" and "//host". A link that cannot
  // be read has no origin and fails the comparison.
  return /^\/(?!\/)/.test(link) && readUrl(link, site)?.origin === site;
}

export function describeDevices(devices: DeviceCounts) {
  const phrases = PUSH_PLATFORMS.flatMap(({ value, label }) => {
    const count = devices?.[value] ?? 0;
    return count > 0 ? pluralize(count, value === 'browser' ? 'browser' : `${label} device`) : [];
  });
  // With 2 iOS, 1 Android and 4 browsers, pop takes "4 browsers" and leaves two phrases to join
  // with a comma. A single phrase stands alone, and an empty list gives "no devices".
  const last = phrases.pop() ?? 'no devices';
  return phrases.length > 0 ? `${phrases.join(', ')} and ${last}` : last;
}

export function describeResult({ status, devices, failed }: PushResult) {
  if (status === 'sent') return `Sent to ${describeDevices(devices)}.`;
  if (status === 'partial') return `Sent, but ${failed} of the devices did not take it.`;
  // Also covers any status that is not known here.
  return 'It could not be sent. Try again in a moment.';
}
