/** The name that somebody is typing: where its "@" stands, and what follows up to the caret. */
export type MentionQuery = { start: number; query: string };

/** Anything counts as a name that has at most one space: the list of people decides. */
const TYPED_NAME = /(?<!\S)@([^\s@]*(?: [^\s@]*)?)$/;

export function typedMention(text: string, caret: number, pattern = TYPED_NAME): MentionQuery | undefined {
  const query = pattern.exec(text.slice(0, caret))?.[1];
  return query === undefined ? undefined : { start: caret - query.length - 1, query };
}
