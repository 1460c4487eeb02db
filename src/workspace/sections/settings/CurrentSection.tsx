/*
 * Maps the name of a settings section to its screen and renders that one. The screens come through
 * dynamic imports, so a loading state covers the wait for the code. Unless an entry says that it
 * stands alone, the screen is put inside the common section body, which is given the section's
 * name.
 */
import { type ComponentType, Suspense } from 'react';
import { late } from '../../../kit/late';
import { LoadingState } from '../../../kit/states';
import { SettingsSectionBody } from '../../../settings/SettingsSectionBody';
import type { SettingsSection } from '../../../settings/settings-sections';

type Entry = {
  /** The section's connector, which reads the store itself. */
  Screen: ComponentType;
  /** The section draws its own title, outside `SettingsSectionBody`. */
  standsAlone?: true;
};

/**
 * The Record type makes this table complete: a name added to SettingsSection without an entry
 * here, or an entry without a name, fails the type check.
 */
const SECTIONS: Record<SettingsSection, Entry> = {
  Organization: { Screen: late(async () => (await import('./Organization')).Organization) },
  Users: { Screen: late(async () => (await import('./Users')).Users) },
  Roles: { Screen: late(async () => (await import('./Roles')).Roles) },
  'My Account': { Screen: late(async () => (await import('./MyAccount')).MyAccount) },
  Approvals: { Screen: late(async () => (await import('./Approvals')).Approvals) },
  Notifications: { Screen: late(async () => (await import('./Notifications')).Notifications) },
  'Expense reports': { Screen: late(async () => (await import('./ExpenseReports')).ExpenseReports) },
  'Payment methods': { Screen: late(async () => (await import('./PaymentMethods')).PaymentMethods), standsAlone: true },
  Integrations: { Screen: late(async () => (await import('./Integrations')).Integrations), standsAlone: true },
  Subscriptions: { Screen: late(async () => (await import('../../../settings/SubscriptionPlans')).SubscriptionPlans) },
  '1099s': { Screen: late(async () => (await import('./TaxWorksheets')).TaxWorksheets) },
  'Audit Log': { Screen: late(async () => (await import('./AuditLog')).AuditLog) },
  Templates: { Screen: late(async () => (await import('./Templates')).Templates), standsAlone: true },
  About: { Screen: late(async () => (await import('../../../settings/AboutSettings')).AboutSettings) },
};

export function CurrentSection({ section }: { section: SettingsSection }) {
  const { Screen, standsAlone } = SECTIONS[section];
  // The key gives each section its own Suspense boundary. With a shared one, React could keep the
  // previous section on screen during a transition instead of showing the loading state.
  const content = (
    <Suspense key={section} fallback={<LoadingState label="Loading…" />}>
      <Screen />
    </Suspense>
  );
  return standsAlone ? content : <SettingsSectionBody section={section}>{content}</SettingsSectionBody>;
}
