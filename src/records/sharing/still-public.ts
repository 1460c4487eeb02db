import { notStored } from '../../lib/formats/names';

/**
 * What a notice says of a new record that could not be made private, as part of a sentence. No file may be stored with
 * such a record: everybody could open it.
 */
export function stillPublic(record: string, why: string, files: readonly { name: string }[] = []) {
  return `${record} is still public (${why})${files.length > 0 ? `, so ${notStored(files)}` : ''}`;
}
