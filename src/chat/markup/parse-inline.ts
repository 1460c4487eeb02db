import { CHAT_COLORS, type ChatColor, isChatColor } from './colors';

export type ChatInlineNode =
  | { kind: 'text'; text: string }
  | { kind: 'code'; text: string }
  /** A bare address has no `children`. */
  | { kind: 'link'; href: string; children?: ChatInlineNode[] }
  | { kind: 'bold' | 'italic' | 'underline' | 'strike'; children: ChatInlineNode[] }
  | { kind: 'color'; color: ChatColor; children: ChatInlineNode[] };

/**
 * Struck text ends at a "~" without a blank before it or a word behind it. Before a currency sign, the "~" must follow a
 * word or an amount: "~$500~$450" strikes the old price, and "~5 hours (~$500)" is plain.
 */
const STRIKE_END = /(?<!\s)~(?![\w~\p{Sc}])|(?<=[\p{L}\p{M}\p{N}%\p{Sc}])~(?=\p{Sc})/u;

/**
 * Where two forms start at the same place, the earlier one wins. Each form stops at the next marker of its own kind,
 * which keeps the search linear. A link's text does not stop at "[", so only its bracket is searched for here.
 *
 * The markers of bold, italic, underlined and struck text have no blank on their inner side: "~$500 or ~$600" is plain.
 */
const INLINE_MARKUP_PATTERN = new RegExp(
  [
    /`(?<code>[^`\n]+)`/.source,
    /(?<bracket>\[)/.source,
    /(?<address>https?:\/\/[^\s<>()]+[^\s<>().,!?;:'"])/.source,
    /\*\*(?!\s)(?<bold>[^*\n]+)(?<!\s)\*\*/.source,
    /\+\+(?!\s)(?<underline>[^+\n]+)(?<!\s)\+\+/.source,
    String.raw`\{(?<color>${CHAT_COLORS.join('|')})\}(?<colored>[^{}\n]+)\{/\}`,
    String.raw`(?<![\w~])~(?!\s)(?<strike>[^~\n]+)(?:${STRIKE_END.source})`,
    /(?<!\w)_(?!\s)(?<italic>[^_\n]+)(?<!\s)_(?!\w)/.source,
    /(?<![\w*])\*(?!\s)(?<starred>[^*\n]+)(?<!\s)\*(?![\w*])/.source,
  ].join('|'),
  'gu',
);
const LINK_FROM_BRACKET = /\[(?<label>[^\]\n]*)(?:\]\((?<href>https?:\/\/[^\s<>()]+)\))?/y;

function matchFrom(pattern: RegExp, text: string, from: number) {
  pattern.lastIndex = from;
  return pattern.exec(text);
}

function nodeOf(found: Record<string, string | undefined>): ChatInlineNode {
  const { code, label, href, address, bold, underline, color, colored, strike, italic, starred } = found;
  if (code) return { kind: 'code', text: code };
  if (address) return { kind: 'link', href: address };
  const children = parseChatInline(label ?? bold ?? underline ?? colored ?? strike ?? italic ?? starred ?? '');
  if (href) return { kind: 'link', href, children };
  if (isChatColor(color)) return { kind: 'color', color, children };
  if (bold) return { kind: 'bold', children };
  if (underline) return { kind: 'underline', children };
  return { kind: strike ? 'strike' : 'italic', children };
}

/** Reads one line of chat markup. The markup has no escape character. */
export function parseChatInline(text: string): ChatInlineNode[] {
  const nodes: ChatInlineNode[] = [];
  let taken = 0;
  let from = 0;
  // All the "[" before one "]" fail for the same reason. Trying each of them would take quadratic time.
  let noLinkBefore = 0;
  for (;;) {
    let match = matchFrom(INLINE_MARKUP_PATTERN, text, from);
    if (!match) break;
    if (match.groups?.bracket) {
      from = match.index + 1;
      if (match.index < noLinkBefore) continue;
      match = matchFrom(LINK_FROM_BRACKET, text, match.index);
      const { label = '', href } = match?.groups ?? {};
      noLinkBefore = from + label.length;
      if (!match || !label || !href) continue;
    }
    if (match.index > taken) nodes.push({ kind: 'text', text: text.slice(taken, match.index) });
    nodes.push(nodeOf(match.groups ?? {}));
    taken = match.index + match[0].length;
    from = taken;
  }
  if (taken < text.length) nodes.push({ kind: 'text', text: text.slice(taken) });
  return nodes;
}
