/*
 * Shows a row of buttons, one for each entry of `NAV_PREVIEW_CHOICES`, that set the workspace's
 * `navigationPreview`. The pressed look is derived from that shared state and not kept here, so
 * the copies in the sidebar and above the phone's bottom bar agree. Both places render it only in
 * local development.
 */
import { NAV_PREVIEW_CHOICES, previewNavigation } from '../preview';
import { useHandle, useWorkspace } from '../workspace';

/** Lets a developer preview the navigation of another role. */
export function NavPreviewSwitch({ className = '' }: { className?: string }) {
  const w = useHandle();
  const now = useWorkspace((state) => state.navigationPreview);
  return (
    <fieldset aria-label="Preview nav by role (local only)" className={`px-2 pt-2 ${className}`}>
      <p className="pb-1 text-2xs text-rail-ink-3">Nav preview</p>
      <div className="flex gap-0.5">
        {NAV_PREVIEW_CHOICES.map(({ id, label }) => (
          <button
            key={id}
            type="button"
            aria-pressed={id === now}
            onClick={() => previewNavigation(w, id)}
            className={`h-6 rounded-sm px-1 text-2xs ${id === now ? 'bg-rail-on text-white' : 'text-rail-ink-2 hover:bg-rail-hover'}`}
          >
            {label}
          </button>
        ))}
      </div>
    </fieldset>
  );
}
