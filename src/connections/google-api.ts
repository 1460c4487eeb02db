import { apiGet, apiPost, sendSignedIn, type TokenGetter } from '../lib/requests/api';
import { ApiError, errorFromResponse, UNREACHABLE } from '../lib/requests/api-error';
import { apiRemove } from '../lib/requests/writes';
import { type Sparse, withDefaults } from '../lib/sparse';

/** A permission: sending from Gmail, the Drive files that the person picks, or reading e-mail. */
export type GoogleService = 'gmail' | 'drive' | 'gmail_read';
export const BASIC_GOOGLE_SERVICES: readonly GoogleService[] = ['gmail', 'drive'];

/** The signed-in person's own connection, with a flag for each permission. */
export type GoogleStatus = Record<GoogleService, boolean> & {
  /** False when the server has no Google set up. */
  configured: boolean;
  connected: boolean;
  email: string | null;
  picker_ready: boolean;
};

export const GOOGLE_UNAVAILABLE: GoogleStatus = {
  configured: false,
  connected: false,
  email: null,
  gmail: false,
  drive: false,
  picker_ready: false,
  gmail_read: false,
};

export type GooglePickerToken = { access_token: string; api_key: string; app_id: string };

type Mail = { message_id: string; subject: string; sender: string; received_at: string };
export type GmailMessage = Mail & { attachment_count: number };
export type ApiGmailAttachment = Mail & { attachment_id: string; filename: string; mime_type: string; size: number };
/** `at` is the file's place among the listed files of its mail. */
export type GmailAttachment = ApiGmailAttachment & { at: number };
export type AttachmentKind = 'bills' | 'w9' | 'all';

const GOOGLE = '/integrations/google';

export const getGoogleStatus = (getToken: TokenGetter) => apiGet<GoogleStatus>(GOOGLE, getToken);

/** Gives the address of the consent page. With `popup`, the flow ends on the callback page. */
export const startGoogleConnect = async (services: readonly GoogleService[], getToken: TokenGetter, popup = false) =>
  (await apiPost<{ url: string }>(`${GOOGLE}/connect`, { services, popup }, getToken)).url;

/** Removes all access, and gives the address of a consent page for sending and Drive only. */
export const startStopGmailRead = async (getToken: TokenGetter, popup = false) =>
  (await apiPost<{ url: string }>(`${GOOGLE}/read/stop`, { popup }, getToken)).url;

export const disconnectGoogle = (getToken: TokenGetter) =>
  apiRemove(GOOGLE, getToken, async () => (await getGoogleStatus(getToken)).connected);

export const getPickerToken = (getToken: TokenGetter) => apiGet<GooglePickerToken>(`${GOOGLE}/picker-token`, getToken);

const NO_TEXTS = { subject: '', sender: '', received_at: '' };
const NO_FILE = { ...NO_TEXTS, filename: '', mime_type: '', size: 0 };

export async function listGmailMessages(getToken: TokenGetter, limit = 100): Promise<{ messages: GmailMessage[] }> {
  type Answer = { messages?: Sparse<GmailMessage, keyof typeof NO_TEXTS>[] | null };
  const { messages } = await apiGet<Answer>(`${GOOGLE}/gmail/messages?limit=${limit}`, getToken);
  return { messages: (messages ?? []).map((one) => withDefaults(one, NO_TEXTS)) };
}

async function listAttachments(path: string, getToken: TokenGetter): Promise<{ attachments: GmailAttachment[] }> {
  type Answer = { attachments?: Sparse<ApiGmailAttachment, keyof typeof NO_FILE>[] | null };
  const rows = (await apiGet<Answer>(path, getToken)).attachments ?? [];
  const placeOf = (row: (typeof rows)[number]) =>
    rows.filter(({ message_id }) => message_id === row.message_id).indexOf(row);
  return { attachments: rows.map((row) => ({ ...withDefaults(row, NO_FILE), at: placeOf(row) })) };
}

const attachmentsPath = (messageId: string) => `${GOOGLE}/gmail/messages/${encodeURIComponent(messageId)}/attachments`;

export const listGmailMessageAttachments = (messageId: string, getToken: TokenGetter) =>
  listAttachments(attachmentsPath(messageId), getToken);

export const listGmailAttachments = (kind: AttachmentKind, q: string, getToken: TokenGetter) =>
  listAttachments(`${GOOGLE}/gmail/attachments?${new URLSearchParams({ kind, q: q.trim() })}`, getToken);

export async function downloadGmailAttachment(attachment: GmailAttachment, getToken: TokenGetter): Promise<File> {
  const { message_id, attachment_id, filename, mime_type, received_at, at } = attachment;
  const path = `${attachmentsPath(message_id)}/${encodeURIComponent(attachment_id)}`;
  const answer = await sendSignedIn(path, { method: 'GET' }, getToken);
  if (!answer.ok) throw await errorFromResponse(answer, { isRead: true });
  // With the mail's own time, a file that is picked twice counts once, and two of one name and size count as two.
  const time = (Date.parse(received_at) || 0) + at;
  return fileFrom(answer, filename, mime_type, time).catch(() => Promise.reject(new ApiError(0, UNREACHABLE)));
}

/** Reads a download as a file. Without a `type`, the answer's own type counts. */
export async function fileFrom(answer: Response, name: string, type: string, lastModified?: number): Promise<File> {
  const bytes = await answer.blob();
  return new File([bytes], name, { type: type || bytes.type || 'application/octet-stream', lastModified });
}
