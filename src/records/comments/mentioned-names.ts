import type { MentionMember } from './mention-members';

/** The people whom a comment names with "@", each once, in the order of the text. */
export function mentionedNames(text: string, members: Pick<MentionMember, 'name'>[]): string[] {
  // The longest first: "@Ana Lee" is not Ana.
  const names = members.map(({ name }) => name).sort((a, b) => b.length - a.length);
  const found = new Set<string>();
  for (const { index } of text.matchAll(/(?<!\S)@/g)) {
    const rest = text.slice(index + 1);
    const name = names.find((one) => one && rest.startsWith(one) && !/^[\p{L}\p{N}_'.-]/u.test(rest.slice(one.length)));
    if (name) found.add(name);
  }
  return [...found];
}
