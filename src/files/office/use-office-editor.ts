import { useEffect, useEffectEvent, useId, useRef, useState } from 'react';
import { describeApiError } from '../../lib/requests/api-error';
import { wait } from '../../lib/wait';
import {
  type DocsEditor,
  destroyDocsEditor,
  type EditorMode,
  loadDocsApi,
  type OfficeEditorConfig,
  onlyOfficePlatformType,
  preferOnlyOfficeFitWidth,
} from './docs-api';

/** How long a save waits for the editor to send what was typed, in milliseconds. */
const SENDING_LIMIT = 5000;

const UNSENT =
  "The editor hasn't sent your latest changes. Check your connection, or press Save in the editor, and try again.";

type Opening = {
  getConfig: () => Promise<OfficeEditorConfig>;
  mode: EditorMode;
  /** What the error texts call it. */
  noun: 'editor' | 'viewer';
  describe: (failure: unknown) => string;
  containerId: string;
  onReady: () => void;
  onError: (why: string) => void;
  /** Called at each change that the person makes. */
  onTyped?: () => void;
};
type ErrorEvent = { data?: string | { errorDescription?: string } };

/** Opens an editor inside the container. Closing it twice closes it once. */
function openEditor({ getConfig, mode, noun, describe, containerId, onReady, onError, onTyped }: Opening) {
  let isClosed = false;
  let isSending = false;
  let hasWarned = false;
  let editor: DocsEditor | undefined;
  let container: HTMLElement | null = null;
  const fail = (why: string) => {
    if (!isClosed) onError(why);
  };

  async function open() {
    const config = await getConfig();
    if (isClosed) return;
    await loadDocsApi(config.documentServerApiScript);
    if (isClosed) return;
    if (!window.DocsAPI) return fail(`The document ${noun} failed to load`);
    container = document.getElementById(containerId);
    if (!container) return fail(`The document ${noun} could not find its container`);
    preferOnlyOfficeFitWidth();
    // The script replaces the element that it is given, which would crash React if React had drawn that element.
    const place = Object.assign(document.createElement('div'), { id: `${containerId}-place` });
    container.append(place);
    editor = new window.DocsAPI.DocEditor(place.id, {
      document: config.document,
      documentType: config.documentType,
      editorConfig: config.editorConfig,
      token: config.token,
      type: onlyOfficePlatformType(mode),
      width: '100%',
      height: '100%',
      events: {
        onDocumentReady() {
          if (!isClosed) onReady();
        },
        /** Tells true when the person types, and false once the document server has all of that. */
        onDocumentStateChange({ data }: { data: boolean }) {
          isSending = data;
          if (!data) hasWarned = false;
          if (!isClosed && data) onTyped?.();
        },
        onError({ data }: ErrorEvent = {}) {
          const why = typeof data === 'string' ? data : data?.errorDescription;
          // The editor breaks the lines of its texts with markup.
          fail(why?.replace(/<br ?\/?>/g, ' ') || `The document ${noun} reported an error`);
        },
      },
    });
  }
  open().catch((failure) => fail(describe(failure)));

  return {
    /**
     * Resolves once all that was typed is sent. If that takes too long, it fails, and lets the next call pass: an editor
     * that is set to "Strict" may not say that it has sent something.
     */
    async untilSent() {
      for (let waited = 0; isSending && waited < SENDING_LIMIT; waited += 100) await wait(100);
      const mayPass = !isSending || hasWarned;
      hasWarned = !mayPass;
      if (!mayPass) throw new Error(UNSENT);
    },
    close() {
      if (isClosed) return;
      isClosed = true;
      destroyDocsEditor(editor, container);
    },
  };
}

/**
 * Opens the office editor in the empty element that carries `containerId`, as soon as `getConfig` is not null. Give
 * the component a `key` that names the file and the mode: another document needs another editor.
 */
export function useOfficeEditor(
  getConfig: Opening['getConfig'] | null,
  {
    mode = 'edit',
    noun = 'editor',
    describe = describeApiError,
    onTyped,
  }: Partial<Pick<Opening, 'mode' | 'noun' | 'describe' | 'onTyped'>> = {},
) {
  const containerId = `office-${useId()}`;
  const [isReady, setReady] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const editor = useRef<ReturnType<typeof openEditor>>(null);

  const open = useEffectEvent(
    () =>
      getConfig &&
      openEditor({
        getConfig,
        mode,
        noun,
        describe,
        containerId,
        onReady: () => setReady(true),
        onError: setError,
        onTyped,
      }),
  );
  const canOpen = getConfig !== null;
  useEffect(() => {
    if (!canOpen) return;
    editor.current = open();
    return () => {
      editor.current?.close();
      setReady(false);
    };
  }, [canOpen]);

  return {
    containerId,
    isReady,
    error,
    clearError: () => setError(null),
    /** Wait for it before a forced save, which stores only what the document server has. */
    untilSent: async () => editor.current?.untilSent(),
    destroy: () => editor.current?.close(),
  };
}
