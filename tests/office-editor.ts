import { vi } from 'vitest';
import { TEST_ORIGIN } from './session';

/** Plays the script of the office document server. The set that it returns holds the editors that are open. */
export function fakeOfficeEditor() {
  const open = new Set<object>();
  class DocEditor {
    constructor(_place: string, { events }: { events: { onDocumentReady: () => void } }) {
      open.add(this);
      queueMicrotask(events.onDocumentReady);
    }
    destroyEditor() {
      open.delete(this);
    }
  }
  vi.stubGlobal('DocsAPI', { DocEditor });
  // With another type, the page does not run it.
  const script = { type: 'text/plain', src: `${TEST_ORIGIN}/stand-in/outside.js` };
  document.head.append(Object.assign(document.createElement('script'), script));
  return open;
}
