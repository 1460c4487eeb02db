import { type ChatBlock, parseChatBlocks } from './parse-blocks';
import type { ChatInlineNode } from './parse-inline';

export type EditorMark = { type: string; attrs?: Record<string, unknown> };
/** A node of the rich-text editor's document, in its plain tree form. */
export type EditorNode = {
  type?: string;
  attrs?: Record<string, unknown>;
  content?: EditorNode[];
  text?: string;
  marks?: EditorMark[];
};

const textNodes = (text: string, marks: EditorMark[] = []): EditorNode[] =>
  text ? [{ type: 'text', text, ...(marks.length > 0 && { marks }) }] : [];

const parent = (type: string, content: EditorNode[]): EditorNode => (content.length > 0 ? { type, content } : { type });

function markedText(nodes: ChatInlineNode[], marks: EditorMark[]): EditorNode[] {
  return nodes.flatMap((node) => {
    switch (node.kind) {
      case 'text':
        return textNodes(node.text, marks);
      case 'code':
        return textNodes(node.text, [...marks, { type: 'code' }]);
      case 'link':
        return node.children
          ? markedText(node.children, [{ type: 'link', attrs: { href: node.href } }, ...marks])
          : textNodes(node.href, marks);
      case 'color':
        return markedText(node.children, [...marks, { type: 'chatColor', attrs: { color: node.color } }]);
      default:
        // Italic has two spellings, so it can stand inside itself. Marked twice, it would be saved as "__text__".
        return markedText(node.children, [...marks.filter(({ type }) => type !== node.kind), { type: node.kind }]);
    }
  });
}

const inlineToDocParagraph = (nodes: ChatInlineNode[]) => parent('paragraph', markedText(nodes, []));

function blockToNodes(block: ChatBlock): EditorNode[] {
  if (block.kind === 'code') return [parent('codeBlock', textNodes(block.text))];
  if (block.kind === 'list') {
    const items = block.items.map((item) => parent('listItem', [inlineToDocParagraph(item)]));
    return [
      block.ordered ? { ...parent('orderedList', items), attrs: { start: block.start } } : parent('bulletList', items),
    ];
  }
  const paragraphs = block.lines.map(inlineToDocParagraph);
  return block.kind === 'quote' ? [parent('blockquote', paragraphs)] : paragraphs;
}

/** The document with which the editor opens a message. */
export function markupToEditorDoc(body: string): EditorNode {
  const content = parseChatBlocks(body).flatMap(blockToNodes);
  return parent('doc', content.length > 0 ? content : [{ type: 'paragraph' }]);
}
