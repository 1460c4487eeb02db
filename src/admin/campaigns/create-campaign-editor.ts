// Brings the rich-text editor's code, so it loads on demand. Everywhere else, import that editor's types alone.
import { Editor, type EditorOptions } from '@tiptap/core';
import { Image } from '@tiptap/extension-image';
import { EditorBasics } from '../../kit/editor-basics';
import { isSafeLink } from '../../lib/untrusted/safe-link';

/** A pasted picture may lie on this device alone. Its address would name the person, and show subscribers nothing. */
const ReachableImage = Image.extend({
  parseHTML: () => [{ tag: 'img[src]', getAttrs: (image) => isSafeLink(image.getAttribute('src') ?? '') && null }],
});

const extensions = [
  EditorBasics.configure({
    heading: { levels: [2] },
    // A paragraph that the editor added by itself would count as an edit.
    trailingNode: false,
    link: {
      openOnClick: false,
      defaultProtocol: 'https',
      isAllowedUri: isSafeLink,
      HTMLAttributes: { rel: 'noopener noreferrer' },
    },
  }),
  ReachableImage,
];

export const createCampaignEditor = (options: Partial<EditorOptions>) => new Editor({ ...options, extensions });
