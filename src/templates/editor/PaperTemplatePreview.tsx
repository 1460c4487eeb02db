import { FileButton } from '../../files/FileButton';
import { SecondaryButton } from '../../kit/Button';
import { Checkbox } from '../../kit/fields/Field';
import { SandboxFrame } from '../../kit/SandboxFrame';
import { useSaving } from '../../kit/use-saving';
import { regionSwitches } from './paper-layout';

type PaperTemplatePreviewProps = {
  /** The layout, filled with sample values. */
  html: string;
  present: Set<string>;
  hidden: string[];
  onToggle: (id: string, show: boolean) => void;
  hasUploadedLogo: boolean;
  onUploadLogo?: (file: File) => Promise<void>;
  onClearLogo?: () => Promise<void>;
};

/** A link would replace the preview. Aimed at a new window, it is stopped by the sandbox. */
const DEAD_LINKS = '<base target="_blank">';

/** A custom layout, below a switch for each of its regions. */
export function PaperTemplatePreview(props: PaperTemplatePreviewProps) {
  const { html, present, hidden, onToggle, hasUploadedLogo, onUploadLogo, onClearLogo } = props;
  const { busy, save } = useSaving();
  return (
    <div className="space-y-3">
      <p className="text-ink-2">
        Sample values stand in for the fields on this template. The logo keeps its shape and fits the logo area.
      </p>
      <div className="flex flex-wrap gap-2 empty:hidden">
        {onUploadLogo && (
          <FileButton
            label="Upload logo"
            accept="image/png,image/jpeg"
            busy={busy}
            onFiles={([file]) => save(() => onUploadLogo(file))}
          />
        )}
        {hasUploadedLogo && onClearLogo && (
          <SecondaryButton busy={busy} onClick={() => save(onClearLogo)}>
            Use organization logo
          </SecondaryButton>
        )}
      </div>
      <fieldset aria-label="Regions" className="grid grid-cols-[repeat(auto-fill,minmax(8rem,1fr))] gap-x-2 gap-y-1">
        {regionSwitches(html, present).map(({ id, label }) => (
          <Checkbox
            key={id}
            label={label}
            disabled={!present.has(id)}
            checked={present.has(id) && !hidden.includes(id)}
            onChange={(show) => onToggle(id, show)}
          />
        ))}
      </fieldset>
      <div className="overflow-x-auto rounded-md border border-paper-line shadow-card">
        <SandboxFrame title="Template preview" html={DEAD_LINKS + html} className="h-208 min-w-144" />
      </div>
    </div>
  );
}
