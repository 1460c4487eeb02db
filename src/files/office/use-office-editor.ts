import { useEffect, useEffectEvent, useId, useRef, useState } from 'react';
import { describeApiError } from '../../lib/requests/api-error';
import {
  type DocsEditor,
  destroyDocsEditor,
  loadDocsApi,
  type OfficeEditorConfig,
  onlyOfficePlatformType,
  preferOnlyOfficeFitWidth,
} from './docs-api';

type Opening = {
  getConfig: () => Promise<OfficeEditorConfig>;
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

/** Opens an editor inside the container. Gives back the function that closes it, which acts only once. */
function openEditor({ getConfig, noun, describe, containerId, onReady, onError, onTyped }: Opening) {
  let isClosed = false;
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
      type: onlyOfficePlatformType(),
      width: '100%',
      height: '100%',
      events: {
        onDocumentReady() {
          if (!isClosed) onReady();
        },
        onDocumentStateChange({ data: isChanged }: { data: boolean }) {
          if (!isClosed && isChanged) onTyped?.();
        },
        onError({ data }: ErrorEvent = {}) {
          const why = typeof data === 'string' ? data : data?.errorDescription;
          fail(why || `The document ${noun} reported an error`);
        },
      },
    });
  }
  open().catch((failure) => fail(describe(failure)));

  return () => {
    if (isClosed) return;
    isClosed = true;
    destroyDocsEditor(editor, container);
  };
}

/**
 * Opens the office editor in the empty element that carries `containerId`, as soon as `getConfig` is not null. Give
 * the component a `key` that names the file and the mode: another document needs another editor.
 */
export function useOfficeEditor(
  getConfig: Opening['getConfig'] | null,
  {
    noun = 'editor',
    describe = describeApiError,
    onTyped,
  }: Partial<Pick<Opening, 'noun' | 'describe' | 'onTyped'>> = {},
) {
  const containerId = `office-${useId()}`;
  const [isReady, setReady] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const close = useRef<() => void>(null);

  const open = useEffectEvent(
    () =>
      getConfig &&
      openEditor({ getConfig, noun, describe, containerId, onReady: () => setReady(true), onError: setError, onTyped }),
  );
  const canOpen = getConfig !== null;
  useEffect(() => {
    if (!canOpen) return;
    close.current = open();
    return () => {
      close.current?.();
      setReady(false);
    };
  }, [canOpen]);

  return { containerId, isReady, error, clearError: () => setError(null), destroy: () => close.current?.() };
}
