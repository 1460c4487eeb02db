import type { ReactNode } from 'react';
import { GhostButton } from '../../kit/Button';
import { Toolbar } from '../../kit/Toolbar';

/** The format names that `document.execCommand` takes. */
export const FORMATS = ['bold', 'italic', 'underline', 'insertUnorderedList', 'insertOrderedList'] as const;
export type Format = (typeof FORMATS)[number];

/** A button's accessible name must contain its visible label, because voice control users say what they see. */
const BUTTONS: { does: Format | 'link'; title: string; name?: string; label: ReactNode; startsGroup?: boolean }[] = [
  { does: 'bold', title: 'Bold', label: <b>B</b> },
  { does: 'italic', title: 'Italic', label: <i>I</i> },
  { does: 'underline', title: 'Underline', label: <u>U</u> },
  { does: 'insertUnorderedList', title: 'Bullet list', label: '• List', startsGroup: true },
  { does: 'insertOrderedList', title: 'Numbered list', name: 'Numbered list: 1. List', label: '1. List' },
  { does: 'link', title: 'Add link', label: 'Link' },
];

type EditorToolbarProps = {
  /** The formats of the selected text. */
  active: readonly Format[];
  onFormat: (format: Format) => void;
  onLink: () => void;
};

export function EditorToolbar({ active, onFormat, onLink }: EditorToolbarProps) {
  return (
    <Toolbar
      aria-label="Formatting"
      // Without this, a press would take the focus and, on some phones, the selection out of the editor.
      onMouseDown={(event) => event.preventDefault()}
      className="flex flex-wrap items-center gap-0.5 border-line border-b p-1"
    >
      {BUTTONS.map(({ does, title, name = title, label, startsGroup }) => (
        <span key={does} className="contents">
          {startsGroup && <span className="mx-1 h-4 w-px bg-line" />}
          <GhostButton
            size="sm"
            title={title}
            aria-label={name}
            aria-pressed={does === 'link' ? undefined : active.includes(does)}
            onClick={() => (does === 'link' ? onLink() : onFormat(does))}
            className="min-w-7 text-xs aria-pressed:bg-accent-soft aria-pressed:text-accent-ink max-md:h-11 max-md:min-w-11"
          >
            {label}
          </GhostButton>
        </span>
      ))}
    </Toolbar>
  );
}
