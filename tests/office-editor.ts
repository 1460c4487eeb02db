import { vi } from 'vitest';
import { TEST_ORIGIN } from './session';

/**
 * Plays the script of the office document server. The set that it returns holds the editors that are open. As with the
 * real ones, typing is sent with a delay.
 */
export function fakeOfficeEditor() {
  const open = new Set<DocEditor>();
  type Events = {
    onDocumentReady: () => void;
    onDocumentStateChange: (event: { data: boolean }) => void;
    onError: (event: { data: { errorDescription: string } }) => void;
  };
  class DocEditor {
    /** False for an editor whose server is away, or that is set to "Strict" while a colleague is in the document. */
    canSend = true;
    type: () => void;
    fail: (errorDescription: string) => void;
    constructor(_place: string, { events }: { events: Events }) {
      open.add(this);
      this.type = () => {
        events.onDocumentStateChange({ data: true });
        if (this.canSend) setTimeout(() => events.onDocumentStateChange({ data: false }), 300);
      };
      this.fail = (errorDescription) => events.onError({ data: { errorDescription } });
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
