/** Characters that turn the direction of all that follows, also beyond the text that holds them. */
const DIRECTION_SWITCHES = /[\u202a-\u202e\u2066-\u2069]/g;
const RIGHT_TO_LEFT = /[\u0590-\u08ff\u200f\ufb1d-\ufdff\ufe70-\ufefc\u{10800}-\u{10fff}\u{1e800}-\u{1efff}]/u;

/**
 * Prepares a name for a line that it shares with other words, which a right-to-left name would otherwise reorder.
 * The result is for showing only. Any other name comes back unchanged.
 */
export function isolate(name: string) {
  const text = name.replace(DIRECTION_SWITCHES, '');
  return RIGHT_TO_LEFT.test(text) ? `\u2068${text}\u2069` : text;
}

/** Joins the parts of a line such as "Tavrin Dental Group · Paid", and leaves out the empty ones. */
export const joinParts = (parts: readonly (string | false | null | undefined)[], separator = ' · ') =>
  parts.flatMap((part) => (part ? isolate(part) : [])).join(separator);

/** An iPhone types "O’Brien" and "‘t Hart", and a computer "O'Brien" and "'t Hart". */
export const withPlainApostrophes = (name: string) => name.replace(/[‘’]/g, "'");

/** Names the files that an upload has left out: "a.pdf, b.pdf were not stored". */
export const notStored = (files: readonly { name: string }[]) =>
  `${joinParts(
    files.map(({ name }) => name),
    ', ',
  )} ${files.length === 1 ? 'was' : 'were'} not stored`;

const EMOJI_AND_INVISIBLE = /\p{Extended_Pictographic}|\p{Emoji_Modifier}|\p{RI}|\p{Cf}|\p{VS}|\u20e3/gu;

/** The first letters of a name's first two words; of a single word, as many letters as `ofOneWord` says. */
export function initialsOf(name: string, ofOneWord: 1 | 2 = 2) {
  const words = name.replace(EMOJI_AND_INVISIBLE, '').match(/\S+/g) ?? [];
  // An accent may be a character of its own, which stays with its letter.
  const [first = [], second] = words.map((word) => word.match(/\P{M}\p{M}*/gu) ?? []);
  const letters = second ? [first[0], second[0]] : first.slice(0, ofOneWord);
  return letters.join('').toUpperCase() || '?';
}

export const capitalised = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);
