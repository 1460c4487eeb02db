/*
 * Shows a row with a button that opens or hides a paste box, next to a choice of output language,
 * and below it the box with its own buttons. The panel keeps no state of its own: the open flag,
 * the text and the language come in as props, and each press or keystroke goes back out through a
 * callback, so nothing changes until the parent passes new values. The parent also does the
 * extraction, using the text and language that it already holds.
 */
import { useId } from 'react';
import { SecondaryButton } from '../kit/Button';
import { AppSelect } from '../kit/fields/AppSelect';
import { TextArea } from '../kit/fields/Field';

/**
 * Each language's English name serves as both value and label, so `onLanguageChange` passes on
 * words such as "French" rather than a code. The empty value stands for no translation.
 */
const TRANSLATE_LANGUAGES = [
  { value: '', label: 'Keep original' },
  ...[
    'English',
    'Chinese (Simplified)',
    'Chinese (Traditional)',
    'Spanish',
    'French',
    'German',
    'Japanese',
    'Korean',
    'Portuguese',
  ].map((label) => ({ value: label, label })),
];

type ExtractPanelProps = {
  /** Empty keeps the contract's own language. */
  language: string;
  onLanguageChange: (language: string) => void;
  pasteOpen: boolean;
  onPasteOpenChange: (isOpen: boolean) => void;
  pasteText: string;
  onPasteTextChange: (text: string) => void;
  /**
   * Gets no arguments: the parent reads `pasteText` and `language` from its own state. It can be
   * pressed only while the text has something other than white space.
   */
  onExtractPaste: () => void;
  /**
   * Disables the controls while a reading runs and changes the extract button's words to
   * "Reading…". Absent means not busy.
   */
  busy?: boolean;
  /**
   * Serves as the label of the paste box, not as its placeholder.
   */
  pasteHint?: string;
};

/** Lets a person paste text to be read, and choose the language of what is extracted. */
export function ExtractPanel({
  language,
  onLanguageChange,
  pasteOpen,
  onPasteOpenChange,
  pasteText,
  onPasteTextChange,
  onExtractPaste,
  busy = false,
  pasteHint = 'Paste an email, PO, notes, or contract text.',
}: ExtractPanelProps) {
  // A generated id ties the label to the select even when several panels are on one page.
  const languageId = useId();
  return (
    <div className="space-y-3">
      <div className="flex flex-wrap items-center justify-between gap-2 max-sm:*:grow">
        <SecondaryButton disabled={busy} aria-expanded={pasteOpen} onClick={() => onPasteOpenChange(!pasteOpen)}>
          {pasteOpen ? 'Hide paste' : 'Paste text'}
        </SecondaryButton>
        <div className="flex items-center gap-2">
          <label htmlFor={languageId} className="relative whitespace-nowrap text-xs text-ink-2">
            Translate <span className="sr-only">extracted fields </span>to
          </label>
          <div className="w-36 grow sm:w-40">
            <AppSelect
              id={languageId}
              size="sm"
              className="h-8! w-full"
              options={TRANSLATE_LANGUAGES}
              value={language}
              onChange={onLanguageChange}
              disabled={busy}
            />
          </div>
        </div>
      </div>
      {pasteOpen && (
        <div className="space-y-2">
          <TextArea
            label={pasteHint}
            rows={6}
            placeholder="Paste here…"
            value={pasteText}
            onChange={(event) => onPasteTextChange(event.target.value)}
            disabled={busy}
          />
          <div className="flex gap-2">
            <SecondaryButton busy={busy} disabled={!pasteText.trim()} onClick={() => onExtractPaste()}>
              {busy ? 'Reading…' : 'Extract from paste'}
            </SecondaryButton>
            <SecondaryButton disabled={busy || !pasteText} onClick={() => onPasteTextChange('')}>
              Clear
            </SecondaryButton>
          </div>
        </div>
      )}
    </div>
  );
}
