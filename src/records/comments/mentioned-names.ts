import { withPlainApostrophes } from '../../lib/formats/names';
import type { MentionMember } from './mention-members';

/** What makes a name longer: "@Ana.lee" is not Ana. The full stop of "@Ana." ends the sentence. */
const MORE_OF_NAME = /^(?:[\p{L}\p{N}_'-]|\.[\p{L}\p{N}])/u;

/** The names that a comment mentions with "@", without duplicates, in order of appearance. */
export function mentionedNames(text: string, members: Pick<MentionMember, 'name'>[]): string[] {
  // Longer names are tried first, so that "@Ana Lee" doesn't match "Ana".
  const names = members.map(({ name }) => name).sort((a, b) => b.length - a.length);
  const found = new Set<string>();
  for (const { index } of text.matchAll(/(?<!\S)@/g)) {
    const rest = text.slice(index + 1);
    const typed = withPlainApostrophes(rest);
    const name = names.find(
      (one) => one && typed.startsWith(withPlainApostrophes(one)) && !MORE_OF_NAME.test(rest.slice(one.length)),
    );
    if (name) found.add(name);
  }
  return [...found];
}
