import { openWhenReady, saveFrom } from '../../lib/device/open-external';
import type { TokenGetter } from '../../lib/requests/api';
import { demandSafeLink } from '../../lib/untrusted/safe-link';
import { isImage } from '../chat-rules';
import type { ChatAttachment } from '../chat-types';
import { attachmentUrl } from '../message-api';

/** A short-lived address of the file: with `inline` for showing it, otherwise for saving it. */
export async function addressOfAttachment({ id }: ChatAttachment, getToken: TokenGetter, inline: boolean) {
  const { url } = await attachmentUrl(id, getToken, inline);
  demandSafeLink(url);
  return url;
}

export const downloadAttachment = async (file: ChatAttachment, getToken: TokenGetter) =>
  saveFrom(await addressOfAttachment(file, getToken, false), file.filename);

/** Shows a picture or a PDF in a new tab and downloads any other file. */
export const openAttachment = (file: ChatAttachment, getToken: TokenGetter) =>
  isImage(file.content_type) || file.content_type.toLowerCase() === 'application/pdf'
    ? openWhenReady(() => addressOfAttachment(file, getToken, true), file.filename)
    : downloadAttachment(file, getToken);
