import { typedMention } from '../records/comments/mention-query';

const TYPED_NAME = /(?<!\S)@([\p{L}\p{N}_.'-]*(?: [\p{L}\p{N}_.'-]*)?)$/u;

/** The name being typed in a message. Other than in a comment, punctuation ends it. */
export const mentionQuery = (text: string, caret: number) => typedMention(text, caret, TYPED_NAME);

export type MentionRun = { text: string; mention?: 'you' | 'other' };

/** Names that mean everybody in the conversation. */
const EVERYONE = ['channel', 'here'];
const literally = (text: string) => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');

/** A message cut into plain text and the people it names. */
export function mentionParts(text: string, names: string[], selfName: string): MentionRun[] {
  // The longest first: "@Ana Lee" is not Ana.
  const known = [...new Set([...names.filter(Boolean), ...EVERYONE])].sort((a, b) => b.length - a.length);
  const mention = new RegExp(`(?<![\\p{L}\\p{N}_@])(@(?:${known.map(literally).join('|')}))(?![\\p{L}\\p{N}_])`, 'iu');
  const you = [...EVERYONE, selfName.toLowerCase()];
  // Split at a group, mentions stand at the odd places.
  return text.split(mention).flatMap((part, at): MentionRun[] => {
    if (at % 2 === 1) return [{ text: part, mention: you.includes(part.slice(1).toLowerCase()) ? 'you' : 'other' }];
    return part ? [{ text: part }] : [];
  });
}

/** Whether a message names the person, alone or with everybody. */
export const mentionsYou = (message: { mention_all: boolean; mention_ids?: number[] | null }, viewerId: number) =>
  message.mention_all || Boolean(message.mention_ids?.includes(viewerId));
