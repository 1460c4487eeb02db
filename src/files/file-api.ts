import { CONTENT_LIFETIME, openWhenReady, saveFrom } from '../lib/device/open-external';
import { openBlob } from '../lib/device/save-file';
import { apiGet, apiPost, apiPostForm, type TokenGetter } from '../lib/requests/api';
import { ApiError } from '../lib/requests/api-error';
import { apiGetBytes } from '../lib/requests/bytes';
import { addOnce, writeOnce } from '../lib/requests/write-once';
import { apiChange, apiRemove, ifThere, rowOf } from '../lib/requests/writes';
import { passingAddress } from '../lib/untrusted/object-address';
import { type ApiSharing, circleOf } from '../state/sharing';
import { isSensitiveKind } from './sensitive';
import {
  type DocumentAnswer,
  documentOf,
  type FileActivityItem,
  type FileAnswer,
  fileOf,
  hasNewerVersion,
  type StoredFile,
  type UploadTarget,
  type VersionAnswer,
  versionOf,
} from './stored-file';

export type {
  FileActivityItem,
  FilePurpose,
  FileVersion,
  LibraryDocument,
  StoredFile,
  UploadTarget,
} from './stored-file';

const CONTENT_TYPES = new Map([
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['pdf', 'application/pdf'],
  ['doc', 'application/msword'],
  ['docx', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'],
  ['csv', 'text/csv'],
  ['xls', 'application/vnd.ms-excel'],
  ['xlsx', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'],
  ['ppt', 'application/vnd.ms-powerpoint'],
  ['pptx', 'application/vnd.openxmlformats-officedocument.presentationml.presentation'],
  ['zip', 'application/zip'],
]);

/** A file's content type. Falls back to the extension, because some devices report no type. */
export function contentTypeOf({ name, type }: Pick<File, 'name' | 'type'>): string {
  if (type) return type;
  const extension = /\.([^.]*)$/.exec(name)?.[1]?.toLowerCase() ?? '';
  return CONTENT_TYPES.get(extension) ?? 'application/octet-stream';
}

export type UploadAddress = { upload_url: string; headers: Record<string, string>; file_id: number };

export const listFiles = async (subjectType: string, subjectId: number, getToken: TokenGetter) =>
  (await apiGet<FileAnswer[]>(`/files?subject_type=${subjectType}&subject_id=${subjectId}`, getToken)).map(fileOf);
/** The documents of the whole organization. */
export const listDocuments = async (getToken: TokenGetter) =>
  (await apiGet<DocumentAnswer[]>('/files/library', getToken)).map(documentOf);
/** The files of a company that only this device has. The client keeps none. */
export const listLocalCompanyFiles = async (_companyId: number, _getToken: TokenGetter): Promise<StoredFile[]> => [];
/** Newest first. */
export const listFileVersions = async (id: number, getToken: TokenGetter) =>
  (await apiGet<VersionAnswer[]>(`/files/${id}/versions`, getToken)).map(versionOf);
export const listFileActivity = (id: number, getToken: TokenGetter) =>
  apiGet<FileActivityItem[]>(`/files/${id}/activity`, getToken);

/** `access` names the uploader too, who would lose the documents when a colleague sends them for signature. */
export async function getDocumentBatch(id: number, getToken: TokenGetter) {
  const batch = await apiGet<ApiSharing & { id: number; name: string }>(`/files/batches/${id}`, getToken);
  return { ...batch, access: circleOf(batch) };
}

const reader = (id: number, getToken: TokenGetter) => async (): Promise<StoredFile> =>
  rowOf(await listDocuments(getToken), id);

/** The code of the error with which `deleteFile` refuses. */
export const HAS_NEWER_VERSION = 'has_newer_version';

/** Removes a file together with all its versions. Refuses while there is a newer one, which the person may not know. */
export async function deleteFile(id: number, getToken: TokenGetter) {
  const readVersions = () => listFileVersions(id, getToken);
  if (hasNewerVersion(id, (await ifThere(readVersions())) ?? [])) {
    const why = 'This document has a newer version now, which would be deleted too. Look at that one first.';
    throw new ApiError(409, why, HAS_NEWER_VERSION);
  }
  await apiRemove(`/files/${id}`, getToken, () => readVersions().then(() => true));
}

/** Refuses an edit when there is a newer version than `newestId`: it would undo what somebody has changed there. */
export async function demandNewest(fileId: number, newestId: number, getToken: TokenGetter) {
  if (hasNewerVersion(newestId, await listFileVersions(fileId, getToken))) {
    throw new Error('This document has a newer version now, which this would replace. Make your changes in that one.');
  }
}

export const renameFile = (id: number, filename: string, getToken: TokenGetter) =>
  apiChange('PATCH', `/files/${id}`, { filename }, getToken, { read: reader(id, getToken) });
/** The server may change `sensitive` together with the kind. */
export const setDocumentKind = (id: number, kind: string | null, getToken: TokenGetter) =>
  apiChange('PUT', `/files/${id}/document-kind`, { document_kind: kind }, getToken, {
    read: reader(id, getToken),
    isDone: ({ document_kind }) => (document_kind ?? 'none') === (kind ?? 'none'),
  });
export const setFileSensitive = (id: number, sensitive: boolean, getToken: TokenGetter) =>
  apiChange('PUT', `/files/${id}/sensitive`, { sensitive }, getToken, { read: reader(id, getToken) });
export const voidDocument = (id: number, getToken: TokenGetter) =>
  apiChange('POST', `/files/${id}/void`, {}, getToken, {
    read: reader(id, getToken),
    isDone: ({ signature_status }) => signature_status === 'voided',
  });
/** Links a library document to a company, a work or an invoice. */
export const attachDocument = (id: number, subjectType: string, subjectId: number, getToken: TokenGetter) =>
  apiChange('POST', `/files/${id}/attach`, { subject_type: subjectType, subject_id: subjectId }, getToken, {
    read: reader(id, getToken),
  });

const hasCode = (failure: unknown, code: string) => failure instanceof ApiError && failure.code === code;

/** The storage address of an ordinary file, or the bytes of a sensitive one, which only the API hands out. */
async function locate(id: number, getToken: TokenGetter, inline: boolean, sensitive = false): Promise<string | Blob> {
  const query = inline ? '?inline=true' : '';
  if (!sensitive) {
    try {
      return (await apiGet<{ url: string }>(`/files/${id}/download-url${query}`, getToken)).url;
    } catch (failure) {
      if (!hasCode(failure, 'sensitive_document')) throw failure;
    }
  }
  return apiGetBytes(`/files/${id}/content${query}`, getToken);
}

/** An address that a frame, a picture or a plain fetch can read. To answer a press, use `openStoredFile`. */
export async function fileDownloadUrl(id: number, getToken: TokenGetter, inline = false, { sensitive = false } = {}) {
  const found = await locate(id, getToken, inline, sensitive);
  return typeof found === 'string' ? found : passingAddress(found, undefined, CONTENT_LIFETIME);
}

/** An object address of a file's bytes, downloaded through the API. It is revoked after five minutes. */
export const fileContentUrl = (id: number, getToken: TokenGetter, inline = false) =>
  fileDownloadUrl(id, getToken, inline, { sensitive: true });

/** Downloads a stored file, or with `inline` shows it in a tab. Call it within the press, before any `await`. */
export async function openStoredFile(
  { id, filename, sensitive }: { id: number; filename: string; sensitive?: boolean },
  getToken: TokenGetter,
  inline = false,
) {
  if (inline) return openWhenReady(() => locate(id, getToken, true, sensitive), filename);
  const found = await locate(id, getToken, false, sensitive);
  return typeof found === 'string' ? saveFrom(found, filename) : openBlob(found, filename);
}

const listAt = ({ subjectType, subjectId }: UploadTarget, getToken: TokenGetter): Promise<StoredFile[]> =>
  subjectType && subjectId ? listFiles(subjectType, subjectId, getToken) : listDocuments(getToken);

/** Names one file at one target, so that the uploads of other files are not taken for edits of this one. */
const uploadName = ({ name, size, lastModified }: File, target: UploadTarget) =>
  JSON.stringify([name, size, lastModified, target]);

/** Stores a file. Its bytes go straight to the storage, unless the server finds that they must not. */
export function uploadFile(file: File, target: UploadTarget, getToken: TokenGetter): Promise<StoredFile> {
  if (target.sensitive || isSensitiveKind(target.documentKind)) return uploadSensitive(file, target, getToken);
  // Only the last step stores the file, under an id that is known by then.
  let completedId: number | undefined;
  async function send() {
    const address = await askUploadAddress(file, target, getToken);
    if (!address) return uploadSensitive(file, target, getToken);
    await putBytes(file, address);
    completedId = address.file_id;
    return fileOf(await apiPost<FileAnswer>(`/files/${completedId}/complete`, undefined, getToken));
  }
  async function check() {
    if (completedId === undefined) return 'missing';
    const answer = (await listAt(target, getToken)).find(({ id }) => id === completedId);
    return answer ? { answer } : 'missing';
  }
  return writeOnce({ place: uploadName(file, target), body: null, adds: true, prepare: () => check, send }, getToken);
}

const placeFields = (target: UploadTarget) => ({
  subject_type: target.subjectType ?? null,
  subject_id: target.subjectId ?? null,
  version_of: target.versionOf ?? null,
  document_batch_id: target.documentBatchId ?? null,
  document_kind: target.documentKind ?? null,
});

/** Asks where to upload a file. Resolves to null for a file that must not go straight to the storage. */
async function askUploadAddress(file: File, target: UploadTarget, getToken: TokenGetter) {
  const body = {
    purpose: target.purpose,
    filename: file.name,
    content_type: contentTypeOf(file),
    size: file.size,
    ...placeFields(target),
    draft_attachment_ids: target.draftAttachmentIds,
    draft_send_as_pdf: target.draftSendAsPdf,
  };
  try {
    return await apiPost<UploadAddress>('/files/upload-url', body, getToken);
  } catch (failure) {
    if (hasCode(failure, 'sensitive_upload')) return null;
    throw failure;
  }
}

export async function putBytes(file: File, { upload_url, headers }: UploadAddress) {
  // The storage may accept only the announced type. The headers need not name it; if they do, theirs counts.
  const ask = { method: 'PUT', headers, body: new Blob([file], { type: contentTypeOf(file) }) };
  const answer = await fetch(upload_url, ask).catch(() => {
    throw new ApiError(0, 'The upload could not reach storage');
  });
  if (!answer.ok) throw new ApiError(answer.status, `The upload failed (HTTP ${answer.status})`);
}

/** Uploads through the API: files with a taxpayer or bank account number must not go straight to storage. */
function uploadSensitive(file: File, target: UploadTarget, getToken: TokenGetter): Promise<StoredFile> {
  const form = new FormData();
  for (const [name, value] of Object.entries({ purpose: target.purpose, ...placeFields(target) })) {
    if (value !== null && value !== '') form.append(name, String(value));
  }
  form.append('file', file);
  return addOnce(`sensitive ${uploadName(file, target)}`, null, getToken, {
    send: async () => fileOf(await apiPostForm<FileAnswer>('/files/upload-sensitive', form, getToken)),
    read: () => listAt(target, getToken),
    isLike: ({ sensitive, size }) => sensitive && size === file.size,
    shows: { filename: file.name },
    authorOf: ({ uploaded_by }) => uploaded_by,
  });
}
