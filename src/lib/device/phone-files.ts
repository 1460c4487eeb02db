import { Directory, Filesystem } from '@capacitor/filesystem';
import { Share } from '@capacitor/share';
import { readDataAddress } from './data-address';
import { isIOSApp } from './platform';
import type { SavedTo } from './save-file';

/** The native file plugin accepts binary data only as base64. */
const blobToBase64 = async (file: Blob) => (await readDataAddress(file)).replace(/^[^,]*,/, '');

/** Opens the phone's share sheet for a file. Resolves to false when the user dismisses the sheet. */
export async function shareBlobFile(file: Blob, name: string): Promise<boolean> {
  const { uri } = await Filesystem.writeFile({
    path: name,
    data: await blobToBase64(file),
    directory: Directory.Cache,
  });
  try {
    await Share.share({ title: name, files: [uri] });
    return true;
  } catch (failure) {
    if (failure instanceof Error && /cancel/i.test(failure.message)) return false;
    throw failure;
  }
}

/**
 * Writes a file into Android's Download folder. Resolves to false when the folder refuses it: Android 11 and later keep
 * the name of a deleted file taken, and the plugin reports that only as "an unknown error".
 */
async function writeToDownloads(file: Blob, name: string): Promise<boolean> {
  const { publicStorage } = await Filesystem.requestPermissions();
  if (publicStorage === 'denied') throw new Error('Storage permission was not granted');
  const ask = {
    path: `Download/${name}`,
    data: await blobToBase64(file),
    directory: Directory.ExternalStorage,
    recursive: true,
  };
  return Filesystem.writeFile(ask).then(
    () => true,
    () => false,
  );
}

/** Saves a file to Android's Download folder. Where that can't be, as on iOS, which has none, it opens the share sheet. */
export async function saveOnPhone(file: Blob, name: string): Promise<SavedTo> {
  if (!isIOSApp() && (await writeToDownloads(file, name))) return 'Downloads';
  return (await shareBlobFile(file, name)) ? undefined : null;
}
