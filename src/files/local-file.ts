type Named = Pick<File, 'name' | 'type'>;

export const isImageFile = ({ type, name }: Named) =>
  type.startsWith('image/') || /\.(png|jpe?g|gif|webp)$/i.test(name);
export const isPdfFile = ({ type, name }: Named) => type === 'application/pdf' || /\.pdf$/i.test(name);

/** Whether a frame can show a PDF. In a browser without a viewer for them, as on Android, it would stay empty. */
export const canFramePdf = () => navigator.pdfViewerEnabled !== false;
