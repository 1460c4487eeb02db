import { loadScript, SCRIPT_PATIENCE } from '../lib/device/load-script';
import type { TokenGetter } from '../lib/requests/api';
import { fileFrom, type GooglePickerToken, getPickerToken } from './google-api';

const GOOGLE_API_SCRIPT_URL = import.meta.env.PLOVRIN_GOOGLE_SCRIPT_URL ?? '';
const GOOGLE_API_URL = import.meta.env.PLOVRIN_GOOGLE_API_URL ?? '';

const DRIVE_PICKER_MIME_TYPES =
  'application/pdf,application/msword,application/vnd.openxmlformats-officedocument.wordprocessingml.document,image/png,image/jpeg';

type DrivePick = { id?: string; name?: string; mimeType?: string };

interface DocsView {
  setIncludeFolders(on: boolean): this;
  setSelectFolderEnabled(on: boolean): this;
  setMimeTypes(types: string): this;
}
interface PickerBuilder {
  addView(view: DocsView): this;
  setOAuthToken(token: string): this;
  setDeveloperKey(key: string): this;
  setAppId(id: string): this;
  setSelectableMimeTypes(types: string): this;
  setCallback(callback: (response: { action: string; docs?: DrivePick[] }) => void): this;
  build(): { setVisible(on: boolean): void };
}
type PickerLoad = Record<'callback' | 'onerror' | 'ontimeout', () => void> & { timeout: number };

/** What Google's scripts add to the page. */
const page = globalThis as {
  gapi?: { load?: (module: string, how: PickerLoad) => void };
  google?: { picker?: { DocsView: new () => DocsView; PickerBuilder: new () => PickerBuilder } };
};

const hasLoader = () => page.gapi?.load !== undefined;
const PICKER_FAILED = 'Google’s file picker has failed. Try again, or upload the file from this device.';
const NO_PICKER = 'Google’s file picker did not load. Check your connection, and try again.';

/** Signing in with Google brings the same loader without the picker, so the picker's module is always asked for. */
async function loadPicker() {
  if (!hasLoader()) await loadScript({ address: GOOGLE_API_SCRIPT_URL, isHere: hasLoader, failure: NO_PICKER });
  await new Promise<void>((resolve, reject) => {
    const fail = () => reject(new Error(NO_PICKER));
    page.gapi?.load?.('picker', { callback: resolve, onerror: fail, timeout: SCRIPT_PATIENCE, ontimeout: fail });
  });
}

function showPicker({ access_token, api_key, app_id }: GooglePickerToken) {
  const picker = page.google?.picker;
  if (!picker) throw new Error(NO_PICKER);
  const view = new picker.DocsView()
    .setIncludeFolders(false)
    .setSelectFolderEnabled(false)
    .setMimeTypes(DRIVE_PICKER_MIME_TYPES);
  return new Promise<DrivePick | undefined>((resolve, reject) => {
    const dialog = new picker.PickerBuilder()
      .addView(view)
      .setOAuthToken(access_token)
      .setDeveloperKey(api_key)
      .setAppId(app_id)
      .setSelectableMimeTypes(DRIVE_PICKER_MIME_TYPES)
      .setCallback(({ action, docs }) => {
        if (action === 'picked') resolve(docs?.[0]);
        else if (action === 'cancel') resolve(undefined);
        else if (action === 'error') {
          dialog.setVisible(false);
          reject(new Error(PICKER_FAILED));
        }
      })
      .build();
    dialog.setVisible(true);
  });
}

async function downloadDriveFile(id: string, name: string, mimeType: string, accessToken: string): Promise<File> {
  // Without `supportsAllDrives`, a file of a shared drive is not found.
  const path = `/drive/v3/files/${encodeURIComponent(id)}?alt=media&supportsAllDrives=true`;
  const answer = await fetch(GOOGLE_API_URL + path, {
    headers: { Authorization: `Bearer ${accessToken}` },
  });
  if (!answer.ok) throw new Error(`Drive download failed (HTTP ${answer.status})`);
  return fileFrom(answer, name, mimeType);
}

/** Lets the person choose a file in Google's picker and downloads it. Gives null when nothing was picked. */
export async function pickFromDrive(getToken: TokenGetter): Promise<File | null> {
  const token = await getPickerToken(getToken);
  await loadPicker();
  const { id, name, mimeType } = (await showPicker(token)) ?? {};
  if (!id) return null;
  return downloadDriveFile(id, name || 'drive-file', mimeType || 'application/octet-stream', token.access_token);
}
