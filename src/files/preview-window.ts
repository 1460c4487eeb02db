import { isPdfFile } from './local-file';

/** Whether a file may open in its own window. An SVG may not: its scripts would run with this site's origin. */
export const opensInWindow = (file: File) => isPdfFile(file) || /^image\/(?!svg)/.test(file.type);

/** An object URL for a local file. A PDF's type is forced, so that it can't be opened as HTML and run scripts. */
export const addressOf = (file: File) =>
  URL.createObjectURL(isPdfFile(file) ? new Blob([file], { type: 'application/pdf' }) : file);

/** Previews one file at a time in a separate window. */
export function createPreviewWindow() {
  let stop = () => {};
  return {
    show(file: File) {
      stop();
      const address = addressOf(file);
      const features = 'popup=yes,width=960,height=820,menubar=no,toolbar=no,location=no,status=no';
      const popup = window.open(address, 'plovrin-document-preview', features);
      popup?.addEventListener('load', () => {
        popup.document.title = file.name;
      });
      stop = () => {
        popup?.close();
        URL.revokeObjectURL(address);
        stop = () => {};
      };
    },
    close: () => stop(),
  };
}
