// Whether two names mean the same company or person. Contracts, mails and people write them in their own ways.

import { withPlainApostrophes } from './formats/names';

/** Legal forms, which stand at a name's end and tell no two parties apart. */
const LEGAL_FORMS = new Set(
  'llc llp lllp lp pllc pc plc inc incorporated ltd limited corp corporation co company gmbh ug ag kg ohg sa sas sarl srl spa bv nv ab oy aps pty pvt'.split(
    ' ',
  ),
);

/** The words that tell a party from others: "The O’Brien & Sons Co., L.L.C." gives "obrien and sons". */
function wordsOf(name: string) {
  const text = name
    .normalize('NFKC')
    .toLowerCase()
    .replace(/[.'’‘ʼ`´]/g, '')
    .replace(/[&+]/g, ' and ');
  const words = text.match(/[\p{L}\p{M}\p{N}]+/gu) ?? [];
  const own = words.filter((word) => word !== 'the');
  while (own.length > 1 && (LEGAL_FORMS.has(own.at(-1) ?? '') || own.at(-1) === 'and')) own.pop();
  return own.length > 0 ? own : words;
}

/** Leaves out the single letters between the first word and the last. */
const withoutInitials = (words: string[]) =>
  words.filter((word, at) => word.length > 1 || at === 0 || at === words.length - 1);

/** "Noor Lund" is "Noor A. Lund", but "Noor B. Lund" is somebody else. */
export function isSameParty(one: string, other: string) {
  const [a, b] = [wordsOf(one), wordsOf(other)];
  if (a.length === 0 || b.length === 0) return false;
  const [wholeA, wholeB] = [a.join(' '), b.join(' ')];
  if (wholeA === wholeB) return true;
  const [shortA, shortB] = [withoutInitials(a).join(' '), withoutInitials(b).join(' ')];
  const isOneWithoutInitials = shortA === wholeA || shortB === wholeB;
  return isOneWithoutInitials && shortA === shortB;
}

/** Whether one name holds all of the other in whole words: "Osterby" and "Osterby Books". */
function isSimilarParty(one: string, other: string) {
  const [a, b] = [one, other].map((name) => ` ${wordsOf(name).join(' ')} `) as [string, string];
  return Math.min(a.length, b.length) > 4 && (a.includes(b) || b.includes(a));
}

/** Whether both names begin with the same word: "Corvane menu photos" and "Corvane Brewing". */
export function beginAlike(one: string, other: string) {
  const [first] = wordsOf(one);
  return first !== undefined && first === wordsOf(other)[0];
}

const plainText = (name: string) => withPlainApostrophes(name.normalize('NFKC')).trim().toLowerCase();
export const isSameText = (one: string, other: string) => plainText(one) === plainText(other);

/**
 * Finds the party that a document names: the one of that very name, else the one that is written in another way, else
 * the only one with a similar name. Where several match alike, none is chosen.
 */
export function matchParty<Party extends { name: string }>(parties: readonly Party[], name: string) {
  for (const matches of [isSameText, isSameParty, isSimilarParty]) {
    const found = parties.filter((party) => matches(party.name, name));
    if (found.length > 0) return { match: found.length === 1 ? found[0] : undefined, isAmbiguous: found.length > 1 };
  }
  return { match: undefined, isAmbiguous: false };
}
