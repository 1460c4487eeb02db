import { useState } from 'react';
import { canFramePdf, isImageFile, isPdfFile } from '../../files/local-file';
import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { objectAddress } from '../../lib/untrusted/object-address';
import { downloadGmailAttachment, type GmailAttachment, listGmailMessageAttachments } from '../google-api';

const described = ({ filename, mime_type }: GmailAttachment) => ({ name: filename, type: mime_type });
export const isPdfAttachment = (row: GmailAttachment) => isPdfFile(described(row));
/** An SVG could carry a script, so `objectAddress` never shows one: its preview would be a broken picture. */
export const isPreviewableAttachment = (row: GmailAttachment) =>
  (isImageFile(described(row)) && !row.mime_type.startsWith('image/svg')) || (isPdfAttachment(row) && canFramePdf());

/** An opened message, with its attachments that have been downloaded, by their id. */
type Opened = { messageId: string; downloads: Map<string, Promise<File>> };

function download({ downloads }: Opened, row: GmailAttachment, getToken: TokenGetter) {
  const file = downloads.get(row.attachment_id) ?? downloadGmailAttachment(row, getToken);
  downloads.set(row.attachment_id, file);
  file.catch(() => downloads.delete(row.attachment_id));
  return file;
}

async function downloadInTurn(opened: Opened, rows: GmailAttachment[], getToken: TokenGetter) {
  const files: File[] = [];
  for (const row of rows) files.push(await download(opened, row, getToken));
  return files;
}

/** The attachments of the opened message: which are selected, and which one is previewed. */
export function useAttachments(getToken: TokenGetter) {
  const [opened, setOpened] = useState<Opened | null>(null);
  const [selected, setSelected] = useState<GmailAttachment[]>([]);
  const [toPreview, setToPreview] = useState<GmailAttachment | null>(null);

  const list = useLoad(opened && (() => listGmailMessageAttachments(opened.messageId, getToken)), [opened, getToken], {
    onLoaded: ({ attachments }) => {
      setSelected(attachments);
      const [only] = attachments;
      if (only && attachments.length === 1 && isPreviewableAttachment(only)) setToPreview(only);
    },
  });
  const rows = list.value?.attachments;

  // The attachment is no input of this load, so that the shown preview stays until the next one has arrived.
  const preview = useLoad(
    opened &&
      toPreview &&
      (async () => ({ row: toPreview, address: objectAddress(await download(opened, toPreview, getToken)) })),
    [opened],
    { release: ({ address }) => URL.revokeObjectURL(address) },
  );

  return {
    isOpen: opened !== null,
    /** Opens a message, or with null goes back to none. */
    open(messageId: string | null) {
      setOpened(messageId === null ? null : { messageId, downloads: new Map() });
      setSelected([]);
      setToPreview(null);
    },
    rows,
    listError: list.error,
    reload: list.reload,
    selected,
    /** The selection keeps the order of the list. */
    select: (row: GmailAttachment, isOn: boolean) =>
      setSelected((rows ?? []).filter((one) => (one === row ? isOn : selected.includes(one)))),
    download: async (files: GmailAttachment[]) => (opened ? downloadInTurn(opened, files, getToken) : []),
    preview: preview.value,
    loadingPreview: preview.loading ? toPreview : null,
    previewError: preview.error,
    /** Previews an attachment, or with null hides the preview. */
    showPreview(row: GmailAttachment | null) {
      setToPreview(row);
      preview.reload();
    },
  };
}
export type Attachments = ReturnType<typeof useAttachments>;
