import { settingsSectionSlug, visibleSettingsSections } from '../../../src/settings/settings-sections';

export type Screen = {
  /** The address under /app. An API path in braces stands for the id of the first record of that list. */
  at: string;
  /** The text to press there, for a record that has no address of its own. */
  press?: RegExp;
  /** The screen shows one record of the list that stands before it. Each of its tabs is walked. */
  isRecord?: true;
  /** The screen, or these tabs of it, show only what came with the signed-in person or with the record's list. */
  readsNothing?: true | string[];
};

const READ_WITH_THE_PERSON = ['My Account', 'Subscriptions'];
const settings = visibleSettingsSections(false, false)
  .filter((name) => name !== 'Approvals' && name !== 'Templates')
  .map(
    (name): Screen => ({
      at: `/settings/${settingsSectionSlug(name)}`,
      readsNothing: READ_WITH_THE_PERSON.includes(name) || undefined,
    }),
  );

/** The pages outside the workspace that read from the API, as an operator opens them. */
export const OTHER_PAGES = [
  '/admin/newsletter/issues/',
  '/admin/newsletter/issues/1',
  '/admin/newsletter/subscribers/',
  '/admin/push/',
  '/admin/app-versions/',
  '/blog/updates/1',
  '/newsletter/confirm/?token=old',
  '/newsletter/unsubscribe/?token=old',
];

/** The screens of the workspace. The screens of one area are walked in one test. */
export const AREAS: Record<string, Screen[]> = {
  'today and chat': [
    { at: '/' },
    { at: '/notifications' },
    { at: '/money?section=approvals' },
    { at: '/chat' },
    { at: '/chat/c/{/chat/conversations}', isRecord: true },
  ],
  'projects and documents': [
    { at: '/work' },
    { at: '/work?work=live-{/works}', isRecord: true, readsNothing: ['Documents'] },
    { at: '/documents' },
    { at: '/documents?doc={/files/library}', isRecord: true },
  ],
  companies: [
    { at: '/companies' },
    { at: '/companies?company=live-{/companies?type=customer}', isRecord: true },
    { at: '/vendors' },
    { at: '/vendors?company=live-{/companies?type=supplier}', isRecord: true },
  ],
  money: [
    { at: '/money' },
    { at: '/money?invoice=live-{/invoices}', isRecord: true },
    { at: '/money?section=bills' },
    { at: '/money?bill=live-{/bills}', isRecord: true, readsNothing: true },
    { at: '/money?section=payables' },
    { at: '/money?expense={/expense-reports}', isRecord: true },
  ],
  people: [{ at: '/people' }, { at: '/people', press: /Bookkeeper/, isRecord: true }],
  settings,
  'templates and approval rules': [
    { at: '/settings/templates' },
    { at: '/settings/templates', press: /Standard invoice/, isRecord: true },
    { at: '/settings/approvals' },
    { at: '/settings/approvals/rule-invoice', isRecord: true, readsNothing: true },
  ],
};
