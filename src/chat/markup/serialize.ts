import { isChatColor } from './colors';
import type { EditorMark, EditorNode } from './editor-doc';
import { FENCE } from './parse-blocks';

/** Where several marks apply to one stretch of text, the earlier one stands outside. */
const MARK_ORDER = ['link', 'chatColor', 'bold', 'italic', 'underline', 'strike', 'code'];
const MARK_MARKERS: Record<string, string> = { bold: '**', italic: '_', underline: '++', strike: '~', code: '`' };

/**
 * Code, or an address with a path. The last bracket of "(see https://a.co/b)" is no part of the address, and neither is
 * what stands behind the "]" of a link.
 */
const CODE_OR_ADDRESS =
  /```[\s\S]*?(?:```|$)|`[^`\n]+`|(?<address>https?:\/\/[^\s<>()/]+\/(?:[^\s<>()]|(?<!\])\([^\s<>()]*\))*)/g;
const withoutBrackets = (address: string) => address.replaceAll('(', '%28').replaceAll(')', '%29');
/** The markup ends an address at its first bracket, so those within it are written in another way. */
export const withWholeAddresses = (markup: string) =>
  markup.replace(CODE_OR_ADDRESS, (found, address?: string) => (address ? withoutBrackets(address) : found));

type Markers = { opening: string; closing: string };

/** The markers around `words`. A mark that the markup can't hold has none, and its text stays plain. */
function markersOf({ type, attrs }: EditorMark, words: string): Markers[] {
  if (type === 'link') {
    const href = String(attrs?.href);
    if (!/^https?:\/\/\S+$/i.test(href) || href === words) return [];
    return [{ opening: '[', closing: `](${withoutBrackets(href)})` }];
  }
  if (type === 'chatColor') return isChatColor(attrs?.color) ? [{ opening: `{${attrs.color}}`, closing: '{/}' }] : [];
  const marker = MARK_MARKERS[type];
  return marker ? [{ opening: marker, closing: marker }] : [];
}

const isSame = (a?: Markers, b?: Markers) => a?.opening === b?.opening && a?.closing === b?.closing;

/** Writes the inline nodes of one text block. Whitespace at the edge of a marked stretch lands outside its markers. */
function markRunsToMarkup(nodes: EditorNode[] = []): string {
  let markup = '';
  let heldSpace = '';
  const open: Markers[] = [];
  const closeDownTo = (depth: number) => {
    for (const { closing } of open.splice(depth).reverse()) markup += closing;
    markup += heldSpace;
    heldSpace = '';
  };

  for (const { type, text = '', marks = [] } of nodes) {
    const words = text.trim();
    if (type === 'hardBreak') {
      closeDownTo(0);
      markup += '\n';
    } else if (!words) {
      heldSpace += text;
    } else {
      const wanted = MARK_ORDER.flatMap((name) => marks.filter((mark) => mark.type === name)).flatMap((mark) =>
        markersOf(mark, words),
      );
      let shared = 0;
      while (shared < open.length && isSame(open[shared], wanted[shared])) shared++;
      closeDownTo(shared);
      const lead = text.length - text.trimStart().length;
      const added = wanted.slice(shared);
      markup += text.slice(0, lead) + added.map(({ opening }) => opening).join('') + words;
      open.push(...added);
      heldSpace = text.slice(lead + words.length);
    }
  }
  closeDownTo(0);
  return markup;
}

const plainText = ({ type, text, content = [] }: EditorNode): string =>
  type === 'hardBreak' ? '\n' : (text ?? content.map(plainText).join(''));

const isList = ({ type }: EditorNode) => type === 'bulletList' || type === 'orderedList';

/** The markup has no nested lists: every text block inside a list becomes one item. */
function itemLines(block: EditorNode, marker: string): string[] {
  const { type, content = [] } = block;
  if (isList(block)) return listLines(block);
  if (type === 'blockquote') return content.flatMap((inner) => itemLines(inner, marker));
  const oneLine = content.map((child) => (child.type === 'hardBreak' ? { type: 'text', text: ' ' } : child));
  return [`${marker} ${markRunsToMarkup(oneLine)}`];
}

function listLines({ type, attrs, content = [] }: EditorNode): string[] {
  const start = Number(attrs?.start ?? 1);
  return content.flatMap((item, at) => {
    const marker = type === 'orderedList' ? `${start + at}.` : '-';
    // Further blocks of an item become bullets. If they were counted, the next item would not keep its number.
    return (item.content ?? []).flatMap((block, line) => itemLines(block, line === 0 ? marker : '-'));
  });
}

function blockLines(node: EditorNode): string[] {
  if (node.type === 'paragraph') return [markRunsToMarkup(node.content)];
  if (node.type === 'codeBlock') return [FENCE, plainText(node), FENCE];
  if (isList(node)) return listLines(node);
  const inner = (node.content ?? []).flatMap(blockLines);
  return node.type === 'blockquote' ? [`> ${inner.join('\n').replaceAll('\n', '\n> ')}`] : inner;
}

/** Writes the editor's document as the body of a message. */
export const docToChatMarkup = (doc: EditorNode) =>
  withWholeAddresses(blockLines(doc).join('\n').replace(/^\n+/, '').trimEnd());
