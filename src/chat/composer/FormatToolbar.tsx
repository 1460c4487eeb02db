/*
 * Draws the row of formatting buttons above the editor and the popovers for text colour and links.
 * What is pressed comes from `formats`, which the composer refreshes from the editor; a click runs
 * a command on the editor, and the new state returns by that route. The only state kept here is
 * which popover is open and at which button.
 */
import type { Editor } from '@tiptap/core';
import { type Ref, useState } from 'react';
import { keepFocus } from '../../kit/focus';
import { LinkIcon, TextColorIcon } from '../../kit/icons';
import { Toolbar } from '../../kit/Toolbar';
import { CHAT_COLOR_HEX, CHAT_COLOR_LABELS, CHAT_COLORS, type ChatColor } from '../markup/colors';
import { ToolbarIconButton } from '../messages/ToolbarIconButton';
import { ComposerPopover } from './ComposerPopover';
import { FORMAT_BUTTONS, type FormatButton, type Formats, linkAtSelection, saveLink } from './formats';
import { LinkForm, type LinkStart } from './LinkForm';

const Separator = () => <span aria-hidden="true" className="mx-1 h-4 w-px shrink-0 bg-line" />;

/**
 * `null` stands for the default colour and presses the "A" button.
 */
function ColorPicker({ color, onPick }: { color: ChatColor | null; onPick: (color: ChatColor | null) => void }) {
  // The ring is drawn from `aria-pressed`, so that attribute is both what a screen reader hears
  // and what the eye sees. `ComposerPopover` also looks for it to place the first focus.
  const swatch = 'size-7 rounded-full ring-ink ring-offset-2 ring-offset-raised aria-pressed:ring-2';
  return (
    <div className="flex justify-between gap-2 p-3">
      <button
        type="button"
        aria-label="Default color"
        title="Default"
        aria-pressed={color === null}
        onClick={() => onPick(null)}
        className={`${swatch} border border-edge font-semibold`}
      >
        A
      </button>
      {CHAT_COLORS.map((one) => (
        <button
          key={one}
          type="button"
          aria-label={CHAT_COLOR_LABELS[one]}
          title={CHAT_COLOR_LABELS[one]}
          aria-pressed={color === one}
          onClick={() => onPick(one)}
          className={swatch}
          style={{ background: CHAT_COLOR_HEX[one] }}
        />
      ))}
    </div>
  );
}

/**
 * `linkButton` belongs to the composer, whose keyboard shortcut clicks the button through it.
 */
type FormatToolbarProps = { editor: Editor | null; formats: Formats; linkButton: Ref<HTMLButtonElement> };

export function FormatToolbar({ editor, formats, linkButton }: FormatToolbarProps) {
  /** With `link`, the popover is the link form; without, the colour picker. */
  const [popover, setPopover] = useState<{ trigger: HTMLElement; link?: LinkStart } | null>(null);
  const close = () => setPopover(null);
  // The trigger tells the popovers apart. A second click on the same button closes its popover,
  // while a click on the other replaces it: with the colours open, "Link" switches to the form. So
  // at most one is open.
  const toggle = (trigger: HTMLElement, link?: LinkStart) =>
    setPopover(popover?.trigger === trigger ? null : { trigger, link });

  // `command` is the name of a method on the editor's chain. `focus()` runs before it, so that
  // writing can go on in the text after a click.
  const buttons = (group: FormatButton[]) =>
    group.map(({ kind, label, shortcut, Icon, command }) => (
      <ToolbarIconButton
        key={kind}
        label={label}
        title={`${label} (${shortcut})`}
        icon={<Icon size={15} />}
        pressed={formats.active.includes(kind)}
        disabled={!editor}
        onClick={() => editor?.chain().focus()[command]().run()}
      />
    ));

  // The default colour is the absence of the mark, so picking it removes `chatColor` and stores no
  // colour of its own. With nothing selected, the choice applies to what is typed next.
  function pickColor(color: ChatColor | null) {
    if (color) editor?.chain().focus().setMark('chatColor', { color }).run();
    else editor?.chain().focus().unsetMark('chatColor').run();
    close();
  }

  // An open popover keeps the bar visible even in a low window, because it is anchored to one of
  // the bar's buttons. The link form gets the link as it was when the button was clicked.
  return (
    <>
      <Toolbar
        aria-label="Formatting"
        onMouseDown={keepFocus}
        // In a low window the bar would take the place of the messages.
        className={`no-scrollbar flex pointer-fine:flex-wrap items-center gap-px overflow-x-auto px-1.5 pt-1.5 ${
          formats.hasSelection || popover ? '' : 'low:hidden'
        }`}
      >
        {buttons(FORMAT_BUTTONS.marks)}
        <Separator />
        <ToolbarIconButton
          label="Text color"
          icon={
            <TextColorIcon size={15} barColor={formats.color ? CHAT_COLOR_HEX[formats.color] : 'var(--color-edge)'} />
          }
          expanded={popover !== null && !popover.link}
          disabled={!editor}
          onClick={({ currentTarget }) => toggle(currentTarget)}
        />
        <ToolbarIconButton
          ref={linkButton}
          label="Link"
          title="Link (⌘⇧U)"
          icon={<LinkIcon size={15} />}
          pressed={formats.active.includes('link')}
          expanded={Boolean(popover?.link)}
          disabled={!editor}
          onClick={({ currentTarget }) => editor && toggle(currentTarget, linkAtSelection(editor))}
        />
        <Separator />
        {buttons(FORMAT_BUTTONS.lists)}
        <Separator />
        {buttons(FORMAT_BUTTONS.blocks)}
      </Toolbar>
      {popover && !popover.link && (
        <ComposerPopover label="Text color" trigger={popover.trigger} onClose={close}>
          <ColorPicker color={formats.color} onPick={pickColor} />
        </ComposerPopover>
      )}
      {editor && popover?.link && (
        <ComposerPopover
          label={popover.link.editing ? 'Edit link' : 'Add a link'}
          trigger={popover.trigger}
          onClose={close}
        >
          <LinkForm
            {...popover.link}
            onSave={(text, href) => {
              // The popover closes here because saving does not close it by itself.
              saveLink(editor, text, href);
              close();
            }}
            onRemove={() => {
              // The caret may stand anywhere in the link with nothing selected. `extendMarkRange`
              // first widens the selection to the whole link, so that `unsetLink` clears all of
              // it.
              editor.chain().focus().extendMarkRange('link').unsetLink().run();
              close();
            }}
          />
        </ComposerPopover>
      )}
    </>
  );
}
