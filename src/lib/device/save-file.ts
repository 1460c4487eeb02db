import { isMobileBuild } from '../build-settings';
import { sendSignedIn, type TokenGetter } from '../requests/api';
import { ApiError } from '../requests/api-error';

const OFFLINE = 'Could not reach the API';

/** A file that the server makes. Its failures are told by their status alone: the answer need not be readable text. */
export async function fetchAuthedBlob(path: string, getToken: TokenGetter, ask: RequestInit = {}): Promise<Blob> {
  const answer = await sendSignedIn(path, ask, getToken).catch((failure) => {
    throw failure instanceof ApiError ? new ApiError(0, OFFLINE) : failure;
  });
  if (!answer.ok) throw new ApiError(answer.status, `HTTP ${answer.status}`);
  return answer.blob().catch(() => {
    throw new ApiError(0, OFFLINE);
  });
}

/** A name from outside must not lead into another folder or hide the file. */
export const safeFileName = (name: string) =>
  name
    .replace(/[/\\\p{Cc}]/gu, '')
    .replace(/^[\s.]+/, '')
    .trimEnd() || 'download';

/** Some browsers read the address only after asking where to save. */
function addressOf(file: Blob): string {
  const address = URL.createObjectURL(file);
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
  return address;
}

function download(file: Blob, name: string) {
  const link = document.createElement('a');
  link.href = addressOf(file);
  link.download = safeFileName(name);
  link.click();
}

/** The place, when the person would have to look for it. Null: they changed their mind, and nothing was saved. */
export type SavedTo = 'Downloads' | undefined | null;

/** Puts a file on the device. */
export async function saveBlobToDevice(file: Blob, name: string): Promise<SavedTo> {
  if (isMobileBuild) return (await import('./phone-files')).saveOnPhone(file, safeFileName(name));
  download(file, name);
  return undefined;
}

/** What a browser shows without running anything. Any other type in a tab could act as a page of this site. */
const ONLY_SHOWN = /^(application\/pdf|image\/(png|jpeg|gif|webp|avif|bmp)|text\/plain)(; ?charset=[\w-]+)?$/i;

/** Shows a file in a new tab, on phones through the share sheet. What must not or can't be shown is saved. */
export async function openBlob(file: Blob, name: string): Promise<void> {
  if (isMobileBuild) {
    await (await import('./phone-files')).shareBlobFile(file, safeFileName(name));
    return;
  }
  const isOpen = ONLY_SHOWN.test(file.type) && window.open(addressOf(file), '_blank');
  if (!isOpen) download(file, name);
}
