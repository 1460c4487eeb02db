/** The settings sections in display order. A name serves as id, label and title. */
export const SETTINGS_SECTIONS = [
  'Organization',
  'Users',
  'Roles',
  'My Account',
  'Approvals',
  'Notifications',
  'Payment methods',
  'Integrations',
  'Subscriptions',
  'Expense reports',
  '1099s',
  'Templates',
  'Audit Log',
  'About',
] as const;
export type SettingsSection = (typeof SETTINGS_SECTIONS)[number];

/** The iPhone app may not sell subscriptions, and only the phone apps have an About section. */
export const visibleSettingsSections = (iosApp: boolean, phoneApp: boolean): SettingsSection[] =>
  SETTINGS_SECTIONS.filter((name) => !(iosApp && name === 'Subscriptions') && (phoneApp || name !== 'About'));

export const settingsSectionSlug = (name: SettingsSection) => name.toLowerCase().replace(/\s+/g, '-');
