// The browser script of the office document server. The public review page uses it too, so it needs no sign-in.

import { loadScript } from '../../lib/device/load-script';
import { writeStored } from '../../lib/device/stored';
import { demandSafeLink } from '../../lib/untrusted/safe-link';

/** What the API hands out to open one file. All but the script's address goes to the editor unchanged. */
export type OfficeEditorConfig = {
  documentServerApiScript: string;
  document: unknown;
  documentType: string;
  editorConfig: unknown;
  token: string;
};

export type DocsEditor = { destroyEditor: () => void };

declare global {
  interface Window {
    DocsAPI?: { DocEditor: new (elementId: string, settings: object) => DocsEditor };
  }
}

const isHere = () => window.DocsAPI !== undefined;

/** Loads the script of a document server, unless the page has it already. */
export async function loadDocsApi(address: string): Promise<void> {
  demandSafeLink(address);
  if (isHere() && [...document.scripts].some(({ src }) => src === address)) return;
  await loadScript({ address, isHere, failure: 'The document editor failed to load' });
}

export type EditorMode = 'edit' | 'view';

/** The embedded editor suits a narrow screen, but only shows a document, whatever its mode is. */
export const onlyOfficePlatformType = (mode: EditorMode) =>
  mode === 'view' && window.matchMedia('(max-width: 1023px)').matches ? 'embedded' : 'desktop';

/** The editors read their zoom from the device's storage, where "-2" means "fit to width". */
export function preferOnlyOfficeFitWidth() {
  for (const key of ['de-settings-zoom', 'pe-settings-zoom', 'sse-settings-zoom']) writeStored(key, '-2');
}

export function destroyDocsEditor(editor: DocsEditor | undefined, container: Element | null) {
  try {
    editor?.destroyEditor();
  } catch {
    // An editor that has failed may be unable to clean up. Emptying the container removes it all the same.
  }
  container?.replaceChildren();
}
