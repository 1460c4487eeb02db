import { Directory, Filesystem } from '@capacitor/filesystem';
import { Share } from '@capacitor/share';
import { isIOSApp } from './platform';

/** The phone shell takes bytes as text only. */
const blobToBase64 = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).replace(/^[^,]*,/, ''));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });

/** Offers a file to the phone's other apps. Closing the sheet is no failure. */
export async function shareBlobFile(file: Blob, name: string): Promise<void> {
  const { uri } = await Filesystem.writeFile({
    path: name,
    data: await blobToBase64(file),
    directory: Directory.Cache,
  });
  try {
    await Share.share({ title: name, files: [uri] });
  } catch (failure) {
    if (!(failure instanceof Error && /cancel/i.test(failure.message))) throw failure;
  }
}

/** Into the Download folder of Android; iPhones and iPads have none, there the person chooses. */
export async function saveOnPhone(file: Blob, name: string): Promise<'Downloads' | undefined> {
  if (isIOSApp()) {
    await shareBlobFile(file, name);
    return;
  }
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
