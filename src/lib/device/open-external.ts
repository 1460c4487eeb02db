import { isMobileBuild } from '../build-settings';
import { ApiError } from '../requests/api-error';
import { answerLost } from '../requests/link-call';
import { passingAddress, shownTypeOf } from '../untrusted/object-address';
import { demandSafeLink } from '../untrusted/safe-link';
import { withinTime } from '../wait';
import { openBlob, saveBlobToDevice } from './save-file';

/** How long the address of downloaded bytes can be opened, in milliseconds. */
export const CONTENT_LIFETIME = 300_000;

/** How long a download waits for the storage to refuse it, in milliseconds. */
const REFUSAL_LIMIT = 5000;

function demandSafe(address: string) {
  if (!address.startsWith('blob:')) demandSafeLink(address);
}

/** Opens an address without leaving the workspace: in a new tab, or in the phone's in-app browser. */
export async function openExternal(address: string): Promise<void> {
  demandSafe(address);
  if (isMobileBuild) await (await import('@capacitor/browser')).Browser.open({ url: address });
  else window.open(address, '_blank', 'noopener,noreferrer');
}

/** Saves the file at an address that the server gives for saving. */
export async function saveFrom(address: string, name: string): Promise<void> {
  // The phone app's own window can't download.
  if (isMobileBuild) return openExternal(address);
  demandSafe(address);
  // The browser keeps its copy of a picture on the page from `fetch`, but not a new answer.
  const answer = await fetch(address, { cache: 'no-store', referrerPolicy: 'no-referrer' }).catch(() => null);
  if (!answer) return saveInFrame(address);
  if (!answer.ok) throw new ApiError(answer.status, `The download failed (HTTP ${answer.status})`);
  await saveBlobToDevice(await answer.blob().catch(answerLost), name);
}

/**
 * Has the browser itself save what no page may read. It is asked for in a hidden frame: a tab that was opened before the
 * address was known would stay behind empty, and a link would make the browser ask about unsaved text.
 */
async function saveInFrame(address: string) {
  // The frame would not tell that the storage is out of reach.
  await fetch(address, { method: 'HEAD', mode: 'no-cors', referrerPolicy: 'no-referrer' }).catch(answerLost);
  const frame = document.createElement('iframe');
  frame.hidden = true;
  frame.referrerPolicy = 'no-referrer';
  frame.src = address;
  const isShown = new Promise<boolean>((resolve) => {
    frame.onload = () => resolve(true);
  });
  document.body.append(frame);
  // Nothing tells when the download has begun, and removing the frame before that would cancel it.
  setTimeout(() => frame.remove(), CONTENT_LIFETIME);
  // A frame loads only what it shows instead of saving it, such as an error page.
  if (await withinTime(REFUSAL_LIMIT, isShown, false)) {
    throw new Error('The storage did not hand out the file. Try again.');
  }
}

/**
 * Opens an address or bytes that have to be asked for first. Call it within the press: the tab opens at once, because
 * browsers block one that opens after an answer. Bytes that no tab may show are saved under `name`; a phone shares
 * them, since its in-app browser can't open an object address.
 */
export async function openWhenReady(find: () => Promise<string | Blob>, name: string): Promise<void> {
  const tab = isMobileBuild ? null : window.open('', '_blank');
  if (tab) tab.opener = null;
  try {
    const found = await find();
    if (!tab) return await (typeof found === 'string' ? openExternal(found) : openBlob(found, name));
    if (typeof found === 'string') {
      demandSafe(found);
      // Setting the tab's location would tell the other server the address of this page.
      Object.assign(tab.document.createElement('a'), { href: found, rel: 'noreferrer' }).click();
    } else if (shownTypeOf(found, name)) {
      tab.location.replace(passingAddress(found, name, CONTENT_LIFETIME));
    } else {
      tab.close();
      await saveBlobToDevice(found, name);
    }
  } catch (failure) {
    tab?.close();
    throw failure;
  }
}
