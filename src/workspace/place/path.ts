/*
 * Translates between the path of an address and the fields of the place that a path can name.
 * Parsing accepts aliases and older forms, and building writes one form for each place, so
 * `/app/orders` comes back as `/app/work`. The query is handled elsewhere, after the path has
 * decided the section.
 */
import { isIOSApp, nativeAppPlatform } from '../../lib/device/platform';
import { type SettingsSection, settingsSectionSlug, visibleSettingsSections } from '../../settings/settings-sections';
import { type Place, START } from './place';

type Route = Pick<
  Place,
  'nav' | 'settingsPanel' | 'settingsSection' | 'approvalRuleId' | 'chatConversationId' | 'chatThreadId'
>;

const settings = (settingsSection: SettingsSection): Partial<Route> => ({ nav: 'settings', settingsSection });

/** Path segments that are aliases of another route. */
const ALIASES: Record<string, Partial<Route>> = {
  work: { nav: 'orders' },
  orders: { nav: 'orders' },
  vendors: { nav: 'companies' },
  templates: settings('Templates'),
  'payment-method': settings('Payment methods'),
  integrations: settings('Integrations'),
};
/**
 * A Map finds only its own keys, so a segment such as `constructor` does not match an inherited
 * member.
 */
const SETTINGS_ALIASES = new Map<string, SettingsSection>([
  ['payments', 'Payment methods'],
  ['billing', 'Subscriptions'],
]);
const PLAIN = ['documents', 'money', 'companies', 'people', 'notifications'] as const;

const isNumber = (text?: string): text is string => text !== undefined && /^\d+$/.test(text);

/**
 * Malformed escapes such as `%E0%A4` make `decodeURIComponent` throw. The null lets the caller
 * fall back to the approvals list.
 */
function decoded(text: string): string | null {
  try {
    return decodeURIComponent(text);
  } catch {
    return null;
  }
}

export const visibleSections = () => visibleSettingsSections(isIOSApp(), nativeAppPlatform() !== undefined);

function settingsRoute([segment = '', id]: string[]): Partial<Route> {
  if (segment === 'approvals' && id && id !== 'manage') {
    const approvalRuleId = decoded(id);
    if (approvalRuleId) return { ...settings('Approvals'), settingsPanel: 'approval-rule', approvalRuleId };
  }
  // Older links have the roles under the users section.
  if (segment === 'users' && id === 'roles') return settings('Roles');
  // Only sections visible on this device are searched, so the slug of a hidden one leads to
  // Organization, as an unknown one does.
  const named = visibleSections().find((name) => settingsSectionSlug(name) === segment);
  return settings(SETTINGS_ALIASES.get(segment) ?? named ?? 'Organization');
}

function chatRoute([kind, conversation, sub, thread]: string[]): Partial<Route> {
  if (kind !== 'c' || !isNumber(conversation)) return { nav: 'chat' };
  return {
    nav: 'chat',
    chatConversationId: Number(conversation),
    chatThreadId: sub === 't' && isNumber(thread) ? Number(thread) : null,
  };
}

/** Parses a path under /app. An unknown path leads home. */
export function parseWorkspacePath(path: string): Route {
  const [first = '', ...rest] = path
    .replace(/^\/app\/?/, '')
    .split('/')
    .filter(Boolean);
  const { nav, settingsPanel, settingsSection, approvalRuleId, chatConversationId, chatThreadId } = START;
  // Every route field is reset, because the caller spreads the result over the previous place.
  // Without this, `/app/chat` would keep the conversation that was open before.
  const start = { nav, settingsPanel, settingsSection, approvalRuleId, chatConversationId, chatThreadId };
  if (first === 'chat') return { ...start, ...chatRoute(rest) };
  if (first === 'settings') return { ...start, ...settingsRoute(rest) };
  const plain = PLAIN.find((name) => name === first);
  if (plain) return { ...start, nav: plain };
  return Object.hasOwn(ALIASES, first) ? { ...start, ...ALIASES[first] } : start;
}

export function buildWorkspacePath(place: Route): string {
  const { nav, chatConversationId, chatThreadId, approvalRuleId } = place;
  if (nav === 'home') return '/app';
  if (nav === 'orders') return '/app/work';
  if (nav === 'chat') {
    // The comparison is with null because the parser accepts 0 as a conversation number.
    if (chatConversationId === null) return '/app/chat';
    return `/app/chat/c/${chatConversationId}${chatThreadId === null ? '' : `/t/${chatThreadId}`}`;
  }
  if (nav !== 'settings') return `/app/${nav}`;
  if (place.settingsPanel === 'approval-rule' && approvalRuleId) {
    // Encoding keeps a slash within the id from being split as a path: `rule-1/2` is written as
    // `rule-1%2F2`.
    return `/app/settings/approvals/${encodeURIComponent(approvalRuleId)}`;
  }
  return `/app/settings/${settingsSectionSlug(place.settingsSection)}`;
}
