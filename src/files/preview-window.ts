import { objectAddress, shownTypeOf } from '../lib/untrusted/object-address';

export const opensInWindow = (file: File) => shownTypeOf(file) !== null;

/** Previews one file at a time in a separate window. */
export function createPreviewWindow() {
  let stop = () => {};
  return {
    show(file: File) {
      stop();
      const address = objectAddress(file);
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
