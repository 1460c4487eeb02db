const MONTHS = ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec'];

/** The month, from 0, that a word names by its first three letters; -1 for any other word. */
export const monthOfWord = (word: string) => MONTHS.indexOf(word.slice(0, 3).toLowerCase());

/** Reads "2026-09-05" as a local date. A day beyond the month's end rolls over. */
export function parseDateInputValue(text: string): Date | null {
  const found = /^(\d{4})-(\d{2})-(\d{2})$/.exec(text.trim());
  return found && new Date(Number(found[1]), Number(found[2]) - 1, Number(found[3]));
}

/** Reads a text that is nothing but a date: "2026-09-05", "Sep 5", "Sept. 5th, 2026" or "October 12 2026". */
export function parseLooseDisplayDate(text: string, today = new Date()): Date | null {
  const found = /^([a-z]+)\.?\s+(\d{1,2})(?:st|nd|rd|th)?(?:(?:,\s*|\s+)(\d{4}))?$/i.exec(text.trim());
  if (!found) return parseDateInputValue(text);
  const [, word = '', day, year = today.getFullYear()] = found;
  const month = monthOfWord(word);
  const date = new Date(Number(year), month, Number(day));
  return date.getMonth() === month && date.getDate() === Number(day) ? date : null;
}
