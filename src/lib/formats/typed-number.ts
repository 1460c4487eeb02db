/**
 * What a typed number stands for. Money has at most two digits after the mark: in "1.200" the point may be meant to
 * separate thousands. A unit price can have more digits: a "price" can be 1.125 or 0.670, but not 1.200. A rate per mile
 * is a plain "number".
 */
export type NumberKind = 'money' | 'percent' | 'price' | 'number';

const PLAIN = /^-?(?:\d+(?:\.\d*)?|\.\d+)$/;
const WITH_THOUSANDS = /^-?[1-9]\d{0,2}(?:,\d{3})+(?:\.\d*)?$/;
const WITH_ONE_COMMA = /^[^,.]*,[^,.]*$/;

/** What may be thousands, although it reads as a plain number. */
const IN_DOUBT: Partial<Record<NumberKind, RegExp>> = {
  money: /\.\d{3}/,
  price: /^-?[1-9]\d{0,2}\.\d\d0$/,
};

/** Takes out the marks between thousands, and makes the decimal mark a point. */
function withPlainMarks(text: string, kind: NumberKind) {
  if (kind !== 'percent' && WITH_THOUSANDS.test(text)) return text.replaceAll(',', '');
  if (WITH_ONE_COMMA.test(text)) return text.replace(',', '.');
  return text;
}

/**
 * Reads a number as people type it: "1,000.50", "12,50", "$40", "33.", "5%". A blank text gives undefined, and an
 * unreadable one NaN. Commas separate thousands where they can. A single comma that can't, and every single comma in a
 * percent, is the decimal mark.
 */
export function readTypedNumber(text: string, kind: NumberKind = 'number'): number | undefined {
  const bare = text
    .trim()
    .replace(/^(-?)\$/, '$1')
    .replace(/%$/, '')
    .trim();
  if (!bare) return undefined;
  const plain = withPlainMarks(bare, kind);
  const isReadable = PLAIN.test(plain) && !IN_DOUBT[kind]?.test(plain);
  return isReadable ? Number(plain) : Number.NaN;
}

/** A number within a text. One that can't be read is "—". */
export const numberText = (value: number) => (Number.isNaN(value) ? '—' : String(value));

/** The line that refuses to save a form with an unreadable number. It names the first such field. */
export function unreadableNumber(fields: Record<string, number | null | undefined>): string | undefined {
  const name = Object.keys(fields).find((name) => Number.isNaN(fields[name]));
  return name && `${name} can't be read. Write a number such as 1,200 or 12.50.`;
}
