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

/** Makes the frame as high as its document: then the page scrolls it, which needs no focus inside the frame. */
function showWhole(frame: HTMLIFrameElement) {
  const height = frame.contentDocument?.documentElement.offsetHeight;
  if (height) frame.style.height = `${height}px`;
}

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
      <section
        aria-label="Paper"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard can only scroll a box that takes the focus
        tabIndex={0}
        className="overflow-x-auto rounded-md border border-paper-line shadow-card"
      >
        <SandboxFrame
          title="Template preview"
          html={DEAD_LINKS + html}
          onLoad={showWhole}
          className="min-h-208 min-w-144 md:min-w-136"
        />
      </section>
    </div>
  );
}
