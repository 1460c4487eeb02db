import { vi } from 'vitest';
import { TEST_ORIGIN } from './session';

/**
 * Plays the script of the office document server. The set that it returns holds the editors that are open. As with the
 * real ones, typing is sent with a delay, and nothing says so while somebody else is in the document.
 */
export function fakeOfficeEditor() {
  const open = new Set<DocEditor>();
  type Events = { onDocumentReady: () => void; onDocumentStateChange: (event: { data: boolean }) => void };
  class DocEditor {
    isShared = false;
    type: () => void;
    constructor(_place: string, { events }: { events: Events }) {
      open.add(this);
      this.type = () => {
        events.onDocumentStateChange({ data: true });
        if (!this.isShared) setTimeout(() => events.onDocumentStateChange({ data: false }), 300);
      };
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
