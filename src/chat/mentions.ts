import { searchForm } from '../kit/matches-query';
import { typedMention } from '../records/comments/mention-query';
import { type ChatBlock, parseChatBlocks } from './markup/parse-blocks';
import type { ChatInlineNode } from './markup/parse-inline';

const TYPED_NAME = /(?<!\S)@([\p{L}\p{N}_.'‘’-]*(?: [\p{L}\p{N}_.'‘’-]*)?)$/u;

/** The mention being typed at the caret. Unlike in a comment, punctuation ends the name. */
export const mentionQuery = (text: string, caret: number) => typedMention(text, caret, TYPED_NAME);

type MentionRun = { text: string; mention?: 'you' | 'other' };

/** Names that mean everybody in the conversation. */
const EVERYONE = ['channel', 'here'];
const literally = (text: string) => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
/** Matches a name with either form of its apostrophes. */
const patternOf = (name: string) => literally(name).replace(/['‘’]/g, "['‘’]");

/** Splits a message into plain text and mentions. */
export function mentionParts(text: string, names: string[], selfName: string): MentionRun[] {
  // Longest names first, so that "@Ana Lee" does not match "Ana".
  const known = [...new Set([...names.filter(Boolean), ...EVERYONE])].sort((a, b) => b.length - a.length);
  const mention = new RegExp(`(?<![\\p{L}\\p{N}_@])(@(?:${known.map(patternOf).join('|')}))(?![\\p{L}\\p{N}_])`, 'iu');
  const you = [...EVERYONE, searchForm(selfName)];
  // Splitting on a capture group puts the mentions at the odd indexes.
  return text.split(mention).flatMap((part, at): MentionRun[] => {
    if (at % 2 === 1) return [{ text: part, mention: you.includes(searchForm(part.slice(1))) ? 'you' : 'other' }];
    return part ? [{ text: part }] : [];
  });
}

function linesOf(block: ChatBlock) {
  if (block.kind === 'code') return [];
  return block.kind === 'list' ? block.items : block.lines;
}

function textsOf(node: ChatInlineNode): string[] {
  if (node.kind === 'text') return [node.text];
  return node.kind === 'code' ? [] : (node.children ?? []).flatMap(textsOf);
}

/** Finds those of `names` that a message mentions, each in its `searchForm`. Code and addresses mention nobody. */
export function mentionedIn(body: string, names: string[]) {
  const texts = parseChatBlocks(body).flatMap(linesOf).flat().flatMap(textsOf);
  return texts.flatMap((text) => {
    const runs = mentionParts(text, names, '');
    const mentions = runs.filter(({ mention }, at) => mention && !runs[at - 1]?.text.endsWith('/'));
    return mentions.map((run) => searchForm(run.text.slice(1)));
  });
}

/** Whether a message mentions the viewer, by name or by mentioning everybody. */
export const mentionsYou = (message: { mention_all: boolean; mention_ids?: number[] | null }, viewerId: number) =>
  message.mention_all || Boolean(message.mention_ids?.includes(viewerId));
