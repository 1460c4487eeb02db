import { apiGet, apiPost, type TokenGetter } from '../../lib/requests/api';
import { ifThere } from '../../lib/requests/writes';
import type { EditorMode, OfficeEditorConfig } from './docs-api';

/** Whether an office document server is configured. If that can't be read, the editor is tried and says what is wrong. */
export const getEditorStatus = (getToken: TokenGetter) =>
  ifThere(apiGet<{ available?: boolean } | undefined>('/files/editor-status', getToken)).then(
    (status) => status?.available === true,
    () => true,
  );

export const getEditorConfig = (fileId: number, getToken: TokenGetter, mode: EditorMode = 'edit') =>
  apiGet<OfficeEditorConfig>(`/files/${fileId}/editor-config?mode=${mode}`, getToken);

/** Has the document server store the edits now. Sending it twice stores nothing twice. */
export const forceSave = (fileId: number, getToken: TokenGetter) =>
  apiPost(`/files/${fileId}/editor-forcesave`, {}, getToken);
