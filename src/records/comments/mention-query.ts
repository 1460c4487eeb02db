/** A mention being typed: the index of its "@" and the text from there to the caret. */
export type MentionQuery = { start: number; query: string };

/** Matches any text with at most one space after an "@". The member list decides whether it is a name. */
const TYPED_NAME = /(?<!\S)@([^\s@]*(?: [^\s@]*)?)$/;

export function typedMention(text: string, caret: number, pattern = TYPED_NAME): MentionQuery | undefined {
  const query = pattern.exec(text.slice(0, caret))?.[1];
  return query === undefined ? undefined : { start: caret - query.length - 1, query };
}
