import { withPlainApostrophes } from '../lib/formats/names';

/** Texts that read the same in one form. A Mac writes the "ü" in a file's name as two characters. */
export const searchForm = (text: string) => withPlainApostrophes(text.normalize('NFC')).toLowerCase();

/** The search rule of every list and picker: one of the fields contains the whole query, ignoring case. */
export function matchesQuery(query: string, ...fields: (string | null | undefined)[]) {
  const wanted = searchForm(query.trim());
  return wanted === '' || fields.some((field) => field && searchForm(field).includes(wanted));
}
