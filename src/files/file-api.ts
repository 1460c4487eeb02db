import { apiPost, sendSignedIn, type TokenGetter } from '../lib/requests/api';
import { ApiError, errorFromResponse } from '../lib/requests/api-error';

export type StoredFile = {
  id: number;
  filename: string;
  content_type: string;
  /** In bytes. */
  size: number;
  purpose: string;
  /** The type of the record that the file belongs to, if any. */
  subject_type: string | null;
  subject_id: number | null;
  document_kind: string | null;
  /** Whether the file contains a taxpayer or bank account number. */
  sensitive: boolean;
  signature_status: string | null;
  version_number: number;
  created_at: string;
  uploaded_by: string;
  can_delete: boolean;
};

/** The purpose of an upload, and the record that it belongs to. */
export type UploadTarget =
  | { purpose: 'library' }
  | { purpose: 'contract'; subjectType: 'company'; subjectId: number }
  | { purpose: 'work_attachment'; subjectType: 'work'; subjectId: number };

const CONTENT_TYPES: Record<string, string> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  pdf: 'application/pdf',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  csv: 'text/csv',
  xls: 'application/vnd.ms-excel',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  ppt: 'application/vnd.ms-powerpoint',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  zip: 'application/zip',
};

/** A file's content type. Falls back to the extension, because some devices report no type. */
export function contentTypeOf({ name, type }: Pick<File, 'name' | 'type'>): string {
  const extension = name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toLowerCase() : '';
  return type || (Object.hasOwn(CONTENT_TYPES, extension) && CONTENT_TYPES[extension]) || 'application/octet-stream';
}

type UploadAddress = { upload_url: string; headers: Record<string, string>; file_id: number };

/** Uploads a file straight to storage, or through the API if the server classes it as sensitive. */
export async function uploadFile(file: File, target: UploadTarget, getToken: TokenGetter): Promise<StoredFile> {
  const subject = 'subjectType' in target ? target : null;
  const body = {
    purpose: target.purpose,
    filename: file.name,
    content_type: contentTypeOf(file),
    size: file.size,
    subject_type: subject?.subjectType ?? null,
    subject_id: subject?.subjectId ?? null,
    version_of: null,
    document_batch_id: null,
    document_kind: null,
  };
  let address: UploadAddress;
  try {
    address = await apiPost<UploadAddress>('/files/upload-url', body, getToken);
  } catch (failure) {
    if (failure instanceof ApiError && failure.code === 'sensitive_upload') {
      return uploadSensitive(file, target, getToken);
    }
    throw failure;
  }
  await putBytes(file, address);
  return apiPost<StoredFile>(`/files/${address.file_id}/complete`, undefined, getToken);
}

async function putBytes(file: File, { upload_url, headers }: UploadAddress) {
  // An untyped Blob keeps fetch from adding a Content-Type: storage accepts only the agreed headers.
  const ask = { method: 'PUT', headers, body: new Blob([file]) };
  const answer = await fetch(upload_url, ask).catch(() => {
    throw new ApiError(0, 'The upload could not reach storage');
  });
  if (!answer.ok) throw new ApiError(answer.status, `The upload failed (HTTP ${answer.status})`);
}

/** Uploads through the API: files with a taxpayer or bank account number must not go straight to storage. */
async function uploadSensitive(file: File, target: UploadTarget, getToken: TokenGetter): Promise<StoredFile> {
  const body = new FormData();
  body.append('purpose', target.purpose);
  if ('subjectType' in target) {
    body.append('subject_type', target.subjectType);
    body.append('subject_id', String(target.subjectId));
  }
  body.append('file', file);
  const ask = { method: 'POST', body, headers: { Accept: 'application/json' } };
  const answer = await sendSignedIn('/files/upload-sensitive', ask, getToken);
  if (!answer.ok) throw await errorFromResponse(answer);
  return answer.json();
}
