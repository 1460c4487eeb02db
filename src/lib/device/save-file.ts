import { isMobileBuild } from '../build-settings';
import { sendSignedIn, type TokenGetter } from '../requests/api';
import { ApiError } from '../requests/api-error';
import { passingAddress, shownTypeOf } from '../untrusted/object-address';

const OFFLINE = 'Could not reach the API';

/** Fetches a file from the API. Errors report only the status, because the response body may not be text. */
export const fetchAuthedBlob = (path: string, getToken: TokenGetter, ask: RequestInit = {}) =>
  blobOf(sendSignedIn(path, ask, getToken));

/** Reads the file that a request answers with. */
export async function blobOf(request: Promise<Response>): Promise<Blob> {
  const answer = await request.catch((failure) => {
    throw failure instanceof ApiError ? new ApiError(0, OFFLINE) : failure;
  });
  if (!answer.ok) throw new ApiError(answer.status, `HTTP ${answer.status}`);
  return answer.blob().catch(() => {
    throw new ApiError(0, OFFLINE);
  });
}

/** Cleans an untrusted file name, so that it can't point into another folder or name a hidden file. */
export const safeFileName = (name: string) =>
  name
    .replace(/[/\\\p{Cc}]/gu, '')
    .replace(/^[\s.]+/, '')
    .trimEnd() || 'download';

/** The object URL lives for a minute, because some browsers read it only after asking where to save. */
const addressOf = (file: Blob, name: string) => passingAddress(file, name, 60_000);

function download(file: Blob, name: string) {
  const link = document.createElement('a');
  link.href = addressOf(file, name);
  link.download = safeFileName(name);
  link.click();
}

/** Where a file was saved: a folder to tell the user about, undefined if none needs naming, or null if cancelled. */
export type SavedTo = 'Downloads' | undefined | null;

export async function saveBlobToDevice(file: Blob, name: string): Promise<SavedTo> {
  if (isMobileBuild) return (await import('./phone-files')).saveOnPhone(file, safeFileName(name));
  download(file, name);
  return undefined;
}

/** Opens a file in a new tab, or in the share sheet on phones. Unsafe types and blocked tabs become a download. */
export async function openBlob(file: Blob, name: string): Promise<void> {
  if (isMobileBuild) {
    await (await import('./phone-files')).shareBlobFile(file, safeFileName(name));
    return;
  }
  const isOpen = shownTypeOf(file, name) && window.open(addressOf(file, name), '_blank');
  if (!isOpen) download(file, name);
}
