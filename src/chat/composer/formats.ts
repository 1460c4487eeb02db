import type { Editor } from '@tiptap/core';
import type { ComponentType } from 'react';
import {
  BoldIcon,
  CodeBlockIcon,
  CodeIcon,
  type IconProps,
  ItalicIcon,
  ListBulletIcon,
  ListOrderedIcon,
  QuoteIcon,
  StrikethroughIcon,
  UnderlineIcon,
} from '../../kit/icons';
import { type ChatColor, isChatColor } from '../markup/colors';
import type { LinkStart } from './LinkForm';

type FormatKind =
  'bold' | 'italic' | 'underline' | 'strike' | 'bulletList' | 'orderedList' | 'blockquote' | 'code' | 'codeBlock';

export type FormatButton = {
  kind: FormatKind;
  label: string;
  shortcut: string;
  Icon: ComponentType<IconProps>;
  command: `toggle${Capitalize<FormatKind>}`;
};

export const FORMAT_BUTTONS: Record<'marks' | 'lists' | 'blocks', FormatButton[]> = {
  marks: [
    { kind: 'bold', label: 'Bold', shortcut: '⌘B', Icon: BoldIcon, command: 'toggleBold' },
    { kind: 'italic', label: 'Italic', shortcut: '⌘I', Icon: ItalicIcon, command: 'toggleItalic' },
    { kind: 'underline', label: 'Underline', shortcut: '⌘U', Icon: UnderlineIcon, command: 'toggleUnderline' },
    { kind: 'strike', label: 'Strikethrough', shortcut: '⌘⇧X', Icon: StrikethroughIcon, command: 'toggleStrike' },
  ],
  lists: [
    { kind: 'bulletList', label: 'Bulleted list', shortcut: '⌘⇧8', Icon: ListBulletIcon, command: 'toggleBulletList' },
    {
      kind: 'orderedList',
      label: 'Numbered list',
      shortcut: '⌘⇧7',
      Icon: ListOrderedIcon,
      command: 'toggleOrderedList',
    },
  ],
  blocks: [
    { kind: 'blockquote', label: 'Quote', shortcut: '⌘⇧B', Icon: QuoteIcon, command: 'toggleBlockquote' },
    { kind: 'code', label: 'Code', shortcut: '⌘E', Icon: CodeIcon, command: 'toggleCode' },
    { kind: 'codeBlock', label: 'Code block', shortcut: '⌘⌥C', Icon: CodeBlockIcon, command: 'toggleCodeBlock' },
  ],
};

/** What applies at the selection. The editor changes in place, so screens keep this copy in their state. */
export type Formats = { active: string[]; color: ChatColor | null; isBlank: boolean; hasSelection: boolean };
export const NO_FORMATS: Formats = { active: [], color: null, isBlank: true, hasSelection: false };

const KINDS = ['link', ...Object.values(FORMAT_BUTTONS).flatMap((group) => group.map(({ kind }) => kind))];

export function formatsOf(editor: Editor): Formats {
  const { color } = editor.getAttributes('chatColor');
  return {
    active: KINDS.filter((kind) => editor.isActive(kind)),
    color: isChatColor(color) ? color : null,
    // An empty list or quote shows its own marker, which the placeholder would cover.
    isBlank: editor.state.doc.content.size <= 2 && !editor.isActive('codeBlock'),
    hasSelection: !editor.state.selection.empty,
  };
}

export function linkAtSelection(editor: Editor): LinkStart {
  const { from, to, empty } = editor.state.selection;
  const initialHref: string = editor.getAttributes('link').href ?? '';
  const initialText = editor.state.doc.textBetween(from, to, ' ');
  return { initialText, initialHref, askText: empty && !initialHref, editing: Boolean(initialHref) };
}

export function saveLink(editor: Editor, text: string, href: string) {
  const chain = editor.chain().focus();
  if (editor.isActive('link')) chain.extendMarkRange('link').setLink({ href });
  else if (!editor.state.selection.empty) chain.setLink({ href });
  else {
    chain.insertContent([
      { type: 'text', text, marks: [{ type: 'link', attrs: { href } }] },
      { type: 'text', text: ' ' },
    ]);
  }
  chain.run();
}
