import { type ChatInlineNode, parseChatInline } from './parse-inline';

export type ChatBlock =
  | { kind: 'code'; text: string }
  | { kind: 'quote' | 'paragraph'; lines: ChatInlineNode[][] }
  /** The items of an ordered list are numbered from `start`. */
  | { kind: 'list'; ordered: boolean; start: number; items: ChatInlineNode[][] };

export const FENCE = '```';

/**
 * What a line of each form begins with. The rest of the line is its content. The ">" of ">50 people", ">.5", ">=3" and
 * ">$5" is text. Beside a list there is room for a number of three digits, so "2026. What a year!" stays text.
 */
const BLOCK_MARKUP_PATTERNS = {
  quote: /^>(?![\p{N}.=\p{Sc}])\s?/u,
  bullet: /^\s*[-*•]\s+/,
  numbered: /^\s*\d{1,3}[.)]\s+/,
};
const MARKED_FORMS = ['quote', 'bullet', 'numbered'] as const;

function formOf(line = '') {
  const start = line.trimStart();
  if (!start) return 'blank';
  if (start.startsWith(FENCE)) return 'fence';
  return MARKED_FORMS.find((form) => BLOCK_MARKUP_PATTERNS[form].test(line)) ?? 'paragraph';
}

const numberOf = (line = '') => Number.parseInt(line, 10);

/** Reads the code block that opens at line `start`, and tells the line at which the body goes on. */
function readCode(lines: string[], start: number): { text: string; next: number } {
  const rest = (lines[start] ?? '').trimStart().slice(FENCE.length);
  const opening = rest.trim();
  if (opening.length > FENCE.length && opening.endsWith(FENCE)) {
    return { text: opening.slice(0, -FENCE.length), next: start + 1 };
  }
  const code = opening && opening !== FENCE ? [rest] : [];
  let next = start + 1;
  while (next < lines.length) {
    const line = lines[next++] ?? '';
    if (line.trimEnd().endsWith(FENCE)) {
      const last = line.trimEnd().slice(0, -FENCE.length);
      if (last.trim()) code.push(last);
      break;
    }
    code.push(line);
  }
  return { text: code.join('\n'), next };
}

/** Reads the body of a chat message. */
export function parseChatBlocks(body: string): ChatBlock[] {
  const lines = body.split('\n');
  const blocks: ChatBlock[] = [];
  let at = 0;
  while (at < lines.length) {
    const form = formOf(lines[at]);
    if (form === 'blank') {
      at++;
    } else if (form === 'fence') {
      const { text, next } = readCode(lines, at);
      blocks.push({ kind: 'code', text });
      at = next;
    } else {
      const firstLine = at;
      const firstNumber = numberOf(lines[at]);
      // A list knows only its first number, so a number that doesn't follow the one before it begins a new list.
      const isInOrder = () => form !== 'numbered' || numberOf(lines[at]) === firstNumber + (at - firstLine);
      while (formOf(lines[at]) === form && isInOrder()) at++;
      const contents = lines
        .slice(firstLine, at)
        .map((line) => parseChatInline(form === 'paragraph' ? line : line.replace(BLOCK_MARKUP_PATTERNS[form], '')));
      if (form === 'quote' || form === 'paragraph') blocks.push({ kind: form, lines: contents });
      else blocks.push({ kind: 'list', ordered: form === 'numbered', start: firstNumber, items: contents });
    }
  }
  return blocks;
}
