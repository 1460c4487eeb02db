// Brings the rich-text editor's code, so only the modules that create an editor import it.
import { StarterKit } from '@tiptap/starter-kit';

const TYPED_MARKS = ['bold', 'italic', 'strike'];

/** A marker has no blank on its inner side: the stars of "2 * 3 * 4" are none. */
function isMarked(match: RegExpMatchArray) {
  // The editor's patterns give the text between the markers as their last group.
  const text = match.at(-1) ?? '';
  return text === text.trim();
}

/** The editor's standard set. It makes "*this*" italic as it is typed or pasted. */
export const EditorBasics = StarterKit.extend({
  addExtensions() {
    const extensions = this.parent?.() ?? [];
    return extensions.map((extension) => {
      if (!TYPED_MARKS.includes(extension.name)) return extension;
      return extension.extend({
        addInputRules() {
          const rules = this.parent?.() ?? [];
          return rules.map((rule) => ({
            ...rule,
            handler: (props) => (isMarked(props.match) ? rule.handler(props) : null),
          }));
        },
        addPasteRules() {
          const rules = this.parent?.() ?? [];
          // Null would keep all other matches in the pasted text from being marked.
          return rules.map((rule) => ({
            ...rule,
            handler: (props) => (isMarked(props.match) ? rule.handler(props) : undefined),
          }));
        },
      });
    });
  },
});
