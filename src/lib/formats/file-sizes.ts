const KB = 1024;
const MB = KB * KB;
const megabytes = (bytes: number) => `${(bytes / MB).toFixed(1)} MB`;

/** The size of a file that is about to be uploaded: "912 B", "1.5 KB" or "2.0 MB". */
export function fileSizeText(bytes: number): string {
  if (bytes < KB) return `${bytes} B`;
  return bytes < MB ? `${(bytes / KB).toFixed(1)} KB` : megabytes(bytes);
}

/** The size of a stored document, in the library and on a company's page: "1 KB" at least, or "2.0 MB". */
export const documentSizeLabel = (bytes: number) =>
  bytes < MB ? `${Math.max(1, Math.round(bytes / KB))} KB` : megabytes(bytes);

/** The size of a receipt or a chat attachment: "912 B", "2 KB" or "2.0 MB". */
export const fileSizeLabel = (bytes: number) => (bytes < KB ? `${bytes} B` : documentSizeLabel(bytes));
