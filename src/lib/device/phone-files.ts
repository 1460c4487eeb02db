import { Directory, Filesystem } from '@capacitor/filesystem';
import { Share } from '@capacitor/share';
import { isIOSApp } from './platform';
import type { SavedTo } from './save-file';

/** The phone shell takes bytes as text only. */
const blobToBase64 = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).replace(/^[^,]*,/, ''));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });

/** Offers a file to the phone's other apps. False when the person closed the sheet, which is no failure. */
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

/** Into the Download folder of Android; iPhones and iPads have none, there the person chooses. */
export async function saveOnPhone(file: Blob, name: string): Promise<SavedTo> {
  if (isIOSApp()) return (await shareBlobFile(file, name)) ? undefined : null;
  const { publicStorage } = await Filesystem.requestPermissions();
  if (publicStorage === 'denied') throw new Error('Storage permission was not granted');
  await Filesystem.writeFile({
    path: `Download/${name}`,
    data: await blobToBase64(file),
    directory: Directory.ExternalStorage,
    recursive: true,
  });
  return 'Downloads';
}
