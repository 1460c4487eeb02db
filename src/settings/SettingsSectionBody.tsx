import { createContext, type ReactNode, use, useEffect, useState } from 'react';
import { SectionTitle } from '../kit/SectionTitle';
import { StatusPill } from '../kit/StatusPill';
import type { SettingsSection } from './settings-sections';

const SAVED_MS = 2_000;

const MarkSavedContext = createContext(() => {});
/** Gives the function that shows "Saved" beside the section's title for a moment. */
export const useMarkSaved = () => use(MarkSavedContext);

/** The title of a settings section, with its "Saved" mark, above the section's content. */
export function SettingsSectionBody({ section, children }: { section: SettingsSection; children: ReactNode }) {
  const [saved, setSaved] = useState<{ section: SettingsSection } | null>(null);
  useEffect(() => {
    if (!saved) return;
    const timer = setTimeout(() => setSaved(null), SAVED_MS);
    return () => clearTimeout(timer);
  }, [saved]);
  return (
    <div className="max-w-4xl">
      <div className="mb-4 flex items-center gap-3 *:first:min-w-0">
        <SectionTitle title={section} />
        <span role="status" className="flex">
          {saved?.section === section && <StatusPill tone="success">Saved</StatusPill>}
        </span>
      </div>
      <MarkSavedContext value={() => setSaved({ section })}>{children}</MarkSavedContext>
    </div>
  );
}
