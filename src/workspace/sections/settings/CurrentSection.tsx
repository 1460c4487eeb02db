import { Activity, type ComponentType, Suspense, useState } from 'react';
import { late } from '../../../kit/late';
import { LoadingState } from '../../../kit/states';
import { SettingsSectionBody } from '../../../settings/SettingsSectionBody';
import type { SettingsSection } from '../../../settings/settings-sections';

type Entry = {
  /** The section's connector, which reads the store itself. */
  Screen: ComponentType;
  /** Unsaved edits stay while the person looks at another section of the same body. */
  keepsEdits?: true;
  /** The section draws its own title, outside `SettingsSectionBody`. */
  standsAlone?: true;
};

const SECTIONS: Record<SettingsSection, Entry> = {
  Organization: { Screen: late(async () => (await import('./Organization')).Organization) },
  Users: { Screen: late(async () => (await import('./Users')).Users) },
  Roles: { Screen: late(async () => (await import('./Roles')).Roles) },
  'My Account': { Screen: late(async () => (await import('./MyAccount')).MyAccount) },
  Approvals: { Screen: late(async () => (await import('./Approvals')).Approvals) },
  Notifications: { Screen: late(async () => (await import('./Notifications')).Notifications), keepsEdits: true },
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
  return SECTIONS[section].standsAlone ? <Content key={section} section={section} /> : <Body section={section} />;
}

function Body({ section }: { section: SettingsSection }) {
  const [kept, setKept] = useState<SettingsSection[]>([]);
  const mounted = kept.includes(section) ? kept : [...kept, section];
  if (mounted !== kept && SECTIONS[section].keepsEdits) setKept(mounted);
  return (
    <SettingsSectionBody section={section}>
      {mounted.map((name) => (
        <Activity key={name} mode={name === section ? 'visible' : 'hidden'}>
          <Content section={name} />
        </Activity>
      ))}
    </SettingsSectionBody>
  );
}

function Content({ section }: { section: SettingsSection }) {
  const { Screen } = SECTIONS[section];
  return (
    <Suspense fallback={<LoadingState label="Loading…" />}>
      <Screen />
    </Suspense>
  );
}
