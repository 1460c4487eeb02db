/** Formats a size as "912 B", "1.5 KB" or "2.0 MB". */
export function fileSizeText(bytes: number): string {
  if (bytes < 1024) return `${bytes} B`;
  return bytes < 1024 ** 2 ? `${(bytes / 1024).toFixed(1)} KB` : `${(bytes / 1024 ** 2).toFixed(1)} MB`;
}

export const isImageFile = ({ type, name }: File) => type.startsWith('image/') || /\.(png|jpe?g|gif|webp)$/i.test(name);
export const isPdfFile = ({ type, name }: File) => type === 'application/pdf' || /\.pdf$/i.test(name);
