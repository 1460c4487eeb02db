import type { MentionMember } from './mention-members';

/** The names that a comment mentions with "@", without duplicates, in order of appearance. */
export function mentionedNames(text: string, members: Pick<MentionMember, 'name'>[]): string[] {
  // Longer names are tried first, so that "@Ana Lee" doesn't match "Ana".
  const names = members.map(({ name }) => name).sort((a, b) => b.length - a.length);
  const found = new Set<string>();
  for (const { index } of text.matchAll(/(?<!\S)@/g)) {
    const rest = text.slice(index + 1);
    const name = names.find((one) => one && rest.startsWith(one) && !/^[\p{L}\p{N}_'.-]/u.test(rest.slice(one.length)));
    if (name) found.add(name);
  }
  return [...found];
}
