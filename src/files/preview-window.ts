import { isPdfFile } from './local-file';

/** A drawing can hold scripts. In a window of its own they would run as this site. */
export const opensInWindow = (file: File) => isPdfFile(file) || /^image\/(?!svg)/.test(file.type);

/** An address for a file of this device. A PDF is shown as one whatever the device calls it: as a page it could run scripts. */
export const addressOf = (file: File) =>
  URL.createObjectURL(isPdfFile(file) ? new Blob([file], { type: 'application/pdf' }) : file);

/** Shows a file beside the page, one at a time. */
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
