// Brings the rich-text editor's code, so it loads on demand. Everywhere else, import that editor's types alone.
import { Editor, type EditorOptions, Extension, Mark } from '@tiptap/core';
import { EditorBasics } from '../../kit/editor-basics';
import { isChatColor } from '../markup/colors';

const chatColorMark = Mark.create({
  name: 'chatColor',
  addAttributes: () => ({
    color: {
      default: null,
      parseHTML: (span) => span.getAttribute('data-color'),
      renderHTML: ({ color }) => (isChatColor(color) ? { 'data-color': color, class: `chat-color-${color}` } : {}),
    },
  }),
  parseHTML: () => [{ tag: 'span[data-color]' }],
  renderHTML: ({ HTMLAttributes }) => ['span', HTMLAttributes, 0],
});

const chatKeys = Extension.create({
  name: 'chatKeys',
  priority: 1000,
  addKeyboardShortcuts: () => ({
    // Enter sends, so Shift+Enter does what Enter does in other editors.
    'Shift-Enter': ({ editor }) => {
      if (editor.isActive('codeBlock')) return editor.commands.newlineInCode();
      if (!editor.isActive('listItem')) return editor.commands.setHardBreak();
      return editor.commands.splitListItem('listItem') || editor.commands.liftListItem('listItem');
    },
    'Mod-Shift-x': ({ editor }) => editor.commands.toggleStrike(),
  }),
});

const standardSet = EditorBasics.configure({
  heading: false,
  horizontalRule: false,
  trailingNode: false,
  link: {
    openOnClick: false,
    defaultProtocol: 'https',
    isAllowedUri: (address) => /^https?:\/\//i.test(address),
    HTMLAttributes: { rel: 'noopener noreferrer', target: null },
  },
});

export const createEditor = (options: Partial<EditorOptions>) =>
  new Editor({ ...options, extensions: [standardSet, chatColorMark, chatKeys] });
