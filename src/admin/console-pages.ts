import { BRAND_NAME } from '../lib/build-settings';
import { ADMIN } from '../site-frame/admin-addresses';

type NavItem = { id: string; href: string; label: string; hint: string };

export const ADMIN_NAV: { group: string; items: NavItem[] }[] = [
  { group: 'Growth', items: [{ id: 'signups', href: ADMIN.signups, label: 'Signups', hint: 'Early access requests' }] },
  {
    group: 'Newsletter',
    items: [
      { id: 'issues', href: ADMIN.issues, label: 'Campaigns', hint: 'Draft and release issues' },
      { id: 'subscribers', href: ADMIN.subscribers, label: 'Audience', hint: 'Subscribers and invites' },
    ],
  },
  { group: 'Messaging', items: [{ id: 'push', href: ADMIN.push, label: 'Push', hint: 'Notify phones and browsers' }] },
  {
    group: 'Apps',
    items: [
      { id: 'app-versions', href: ADMIN.appVersions, label: 'App versions', hint: 'Update prompts and forced updates' },
    ],
  },
];

/** In these sections the frame links to the public signup page. */
export const NEWSLETTER_SECTIONS = ['issues', 'subscribers'];

export const isNavItemActive = (item: NavItem, section: string, path: string) =>
  item.id === section || path.startsWith(item.href);

export type Heading = { title: string; description?: string; wide?: boolean; compact?: boolean; fillHeight?: boolean };
type ConsolePage = { section: string; documentTitle: string; summary?: string; heading: Heading };

/** What each page shows before its own code has come, and to everybody who is turned away. */
export const CONSOLE_PAGES = {
  signups: {
    section: 'signups',
    documentTitle: 'Early access signups',
    summary: `Early access signup list for ${BRAND_NAME} platform administrators.`,
    heading: {
      title: 'Early access signups',
      description: 'People who requested early access. Visible to platform administrators only.',
      wide: true,
    },
  },
  issues: {
    section: 'issues',
    documentTitle: 'Newsletter issues',
    heading: {
      title: 'Campaigns',
      description: 'Draft product updates, preview them, then release to everyone who is subscribed.',
    },
  },
  issue: { section: 'issues', documentTitle: 'Edit newsletter issue', heading: { title: 'Edit campaign', wide: true } },
  subscribers: {
    section: 'subscribers',
    documentTitle: 'Newsletter subscribers',
    summary: `Newsletter subscriber list for ${BRAND_NAME} platform administrators.`,
    heading: {
      title: 'Audience',
      description: 'Subscribers, invites, and CSV export.',
      wide: true,
      compact: true,
      fillHeight: true,
    },
  },
  push: {
    section: 'push',
    documentTitle: 'Push notifications',
    heading: {
      title: 'Push notifications',
      description: 'Send a notification to one person, an organization or everyone, on the platforms you choose.',
    },
  },
  appVersions: {
    section: 'app-versions',
    documentTitle: 'App versions',
    heading: {
      title: 'App versions',
      description:
        'The versions of the iOS and Android apps. The apps offer the newest published one, and insist on a forced one.',
      wide: true,
    },
  },
} satisfies Record<string, ConsolePage>;

export type PageName = keyof typeof CONSOLE_PAGES;

export function consolePageAt(pathname: string): PageName | undefined {
  const path = pathname.replace(/\/$/, '');
  if (path.startsWith(ADMIN.issue(''))) return 'issue';
  return (Object.keys(CONSOLE_PAGES) as PageName[]).find((name) => ADMIN[name] === path);
}

export function consoleMeta(pathname: string) {
  const name = consolePageAt(pathname);
  const page: ConsolePage | undefined = name && CONSOLE_PAGES[name];
  return [
    { title: `${page?.documentTitle ?? 'Admin'} — ${BRAND_NAME}` },
    ...(page?.summary ? [{ name: 'description', content: page.summary }] : []),
    { name: 'robots', content: 'noindex, nofollow' },
  ];
}
