import { isMobileBuild } from '../../lib/build-settings';
import { openExternal, openWhenReady } from '../../lib/device/open-external';
import { safeFileName } from '../../lib/device/save-file';
import type { TokenGetter } from '../../lib/requests/api';
import { demandSafeLink } from '../../lib/untrusted/safe-link';
import type { ChatAttachment } from '../chat-types';
import { attachmentUrl } from '../message-api';

/** A short-lived address of the file: with `inline` for showing it, otherwise for saving it. */
export async function addressOfAttachment({ id }: ChatAttachment, getToken: TokenGetter, inline: boolean) {
  const { url } = await attachmentUrl(id, getToken, inline);
  demandSafeLink(url);
  return url;
}

export async function downloadAttachment(file: ChatAttachment, getToken: TokenGetter) {
  const href = await addressOfAttachment(file, getToken, false);
  // The phone app's own window can't download.
  if (isMobileBuild) return openExternal(href);
  const link = Object.assign(document.createElement('a'), {
    href,
    rel: 'noopener',
    download: safeFileName(file.filename),
  });
  document.body.append(link);
  link.click();
  link.remove();
}

/** Shows a PDF in a new tab and downloads any other file. */
export const openAttachment = (file: ChatAttachment, getToken: TokenGetter) =>
  file.content_type.toLowerCase() === 'application/pdf'
    ? openWhenReady(() => addressOfAttachment(file, getToken, true), file.filename)
    : downloadAttachment(file, getToken);
