import { withStop } from '../lib/formats/full-stop';
import { notStored } from '../lib/formats/names';
import { namesOfTooLarge } from './chosen-files';
import { describeSensitiveError } from './sensitive';

/** Stores files one after the other. If one of several is refused, the error names all that are not stored. */
export async function uploadInTurn(files: readonly File[], upload: (file: File) => Promise<unknown>) {
  const tooLarge = namesOfTooLarge(files);
  if (tooLarge) throw new Error(`Nothing was uploaded. Files can be up to 25 MB, so leave out ${tooLarge}.`);
  for (const [at, file] of files.entries()) {
    try {
      await upload(file);
    } catch (failure) {
      if (files.length === 1) throw failure;
      const missing = files.slice(at);
      const why = withStop(describeSensitiveError(failure));
      throw new Error(`${why} ${notStored(missing)}. Upload ${missing.length > 1 ? 'them' : 'it'} again.`);
    }
  }
}
