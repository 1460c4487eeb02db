/*
 * Wraps the server's inbox routes: listing, scanning, dismissing and approving suggestions,
 * reading their mails and attachments, and looking up companies and bill numbers. Suggestions,
 * mails and tables may arrive with fields missing, so they are filled with empty defaults here and
 * callers can use them without checks. Dismissing and approving also hand over a way to find out
 * what became of the write, and both do so by reading the list again and looking for the
 * suggestion's id.
 */
import { type InboxScanStatus, NO_SCAN } from '../../connections/inbox-scan-api';
import { apiGet, apiPost, type TokenGetter } from '../../lib/requests/api';
import { apiGetBytes } from '../../lib/requests/bytes';
import { writeOnce } from '../../lib/requests/write-once';
import { apiChange } from '../../lib/requests/writes';
import { type Sparse, withDefaults } from '../../lib/sparse';
import type { SuggestionEdits } from './review/suggestion-edits';

export type InboxSuggestion = {
  id: number;
  /** Suggestions with the same key are one finding, such as a bill and the new vendor that it comes from. */
  group_key: string;
  kind: string;
  summary: string;
  sender_display: string;
  /** What the server read out of the mail. Its keys depend on `kind`, and any of them may be missing. */
  proposed: Record<string, unknown>;
  changes: { field: string; before: string; after: string }[];
  needs_access: boolean;
  one_click: boolean;
  has_attachment: boolean;
};
export type BankMatchCandidate = {
  id: number;
  /**
   * May be empty, in which case `BankMatchChooser` writes "Bill" or "Invoice" in its place.
   */
  number: string;
  company_name: string;
  balance: number;
  reasons: string[];
};
/** A `result_type` other than "bill", "invoice" and "work" names a company. */
export type ApproveResult = { result_type: string; result_id: number; attachment?: unknown };
export type Mute = 'address' | 'domain' | null;

export type SuggestionAttachment = {
  part_id: string;
  filename: string;
  mime_type: string;
  size: number;
  inline: boolean;
};
export type SuggestionEmail = {
  subject: string;
  sender: string;
  received_at: string;
  /**
   * Empty when the mail has no HTML, and the view then falls back to `text`.
   */
  html: string;
  text: string;
  attachments: SuggestionAttachment[];
};
/**
 * Cells are plain text. The preview treats the first row of each sheet as its header.
 */
export type AttachmentTable = { sheets: { name: string; rows: string[][] }[] };
/** A `score` of 1 or more is an exact match. */
export type CompanyMatch = { id: number; name: string; type?: string | null; website?: string | null; score: number };

const pathOf = (id: number) => `/inbox/suggestions/${id}`;
/**
 * The part's id is encoded because a slash in it would otherwise change the path: "1/2" becomes
 * "1%2F2".
 */
const attachmentPath = (id: number, part: string) => `${pathOf(id)}/attachments/${encodeURIComponent(part)}`;

/**
 * Names the fields that `suggestionOf` fills in, so the two lists have to change together. The id,
 * the group key and the flags have no default.
 */
type SuggestionAnswer = Sparse<InboxSuggestion, 'kind' | 'summary' | 'sender_display' | 'proposed' | 'changes'>;
const suggestionOf = (answer: SuggestionAnswer): InboxSuggestion =>
  withDefaults(answer, { kind: '', summary: '', sender_display: '', proposed: {}, changes: [] });

export async function listInboxSuggestions(getToken: TokenGetter) {
  type Answer = { suggestions?: SuggestionAnswer[] | null; scan?: InboxScanStatus | null };
  const { suggestions, scan } = await apiGet<Answer>('/inbox/suggestions', getToken);
  // A missing list becomes an empty one and a missing scan becomes `NO_SCAN`, so callers get both
  // in any case.
  return { suggestions: (suggestions ?? []).map(suggestionOf), scan: scan ?? NO_SCAN };
}

/**
 * Fetches the whole list to look for one id. A failed request rejects, so it is not mistaken for a
 * suggestion that is gone.
 */
const isStillSuggested = async (id: number, getToken: TokenGetter) =>
  (await listInboxSuggestions(getToken)).suggestions.some((one) => one.id === id);

export const runInboxScan = (getToken: TokenGetter) => apiPost<InboxScanStatus>('/inbox/scan/run', {}, getToken);

/**
 * The dismissal counts as done once the suggestion has left the list, whichever request took it
 * off.
 */
export async function dismissSuggestion(id: number, mute: Mute, getToken: TokenGetter) {
  await apiChange('POST', `${pathOf(id)}/dismiss`, { mute }, getToken, {
    read: () => isStillSuggested(id, getToken),
    isDone: (isThere) => !isThere,
  });
}

/**
 * Approving creates a record, so a blind repeat could create a second one. The path contains the
 * id, which gives each suggestion its own `place`. The check answers 'missing' while the
 * suggestion is still listed and 'similar' once it is gone.
 */
export function approveSuggestion(id: number, edits: SuggestionEdits, getToken: TokenGetter) {
  const path = `${pathOf(id)}/approve`;
  const body = { reviewed: true, edits };
  // The list shows that a suggestion is gone, but not which record came of it.
  const check = async () => ((await isStillSuggested(id, getToken)) ? 'missing' : 'similar');
  const send = () => apiPost<ApproveResult>(path, body, getToken);
  return writeOnce<ApproveResult>({ place: `POST ${path}`, body, adds: true, prepare: () => check, send }, getToken);
}

/**
 * Serves twice: as the default values, and through its keys as the list of fields that
 * `EmailAnswer` allows to be missing.
 */
const NO_MAIL = { subject: '', sender: '', received_at: '', html: '', text: '' };
/**
 * The part's id is not among the defaults, because a file cannot be fetched without it. An empty
 * type leads to no preview, and an empty name to the badge "FILE".
 */
const NO_FILE = { filename: '', mime_type: '', size: 0 };
type AttachmentAnswer = Sparse<SuggestionAttachment, keyof typeof NO_FILE>;
export type EmailAnswer = Sparse<Omit<SuggestionEmail, 'attachments'>, keyof typeof NO_MAIL> & {
  attachments?: AttachmentAnswer[] | null;
};

export async function getSuggestionEmail(id: number, getToken: TokenGetter): Promise<SuggestionEmail> {
  // The attachments are taken out first, since each of them needs defaults of its own.
  const { attachments, ...mail } = await apiGet<EmailAnswer>(`${pathOf(id)}/email`, getToken);
  return {
    ...withDefaults(mail, NO_MAIL),
    attachments: (attachments ?? []).map((file) => withDefaults(file, NO_FILE)),
  };
}

/** The sender chooses the file's name and type: show it only through `objectAddress` or `openWhenReady`. */
export const fetchSuggestionAttachment = async (id: number, file: SuggestionAttachment, getToken: TokenGetter) =>
  new Blob([await apiGetBytes(attachmentPath(id, file.part_id), getToken)], { type: file.mime_type });

export async function getAttachmentTable(id: number, part: string, getToken: TokenGetter): Promise<AttachmentTable> {
  type Answer = { sheets?: Sparse<AttachmentTable['sheets'][number], 'name' | 'rows'>[] | null };
  const { sheets } = await apiGet<Answer>(`${attachmentPath(id, part)}/table`, getToken);
  // An answer without sheets becomes an empty list, which the preview reports as an empty
  // spreadsheet.
  return { sheets: (sheets ?? []).map((sheet) => withDefaults(sheet, { name: '', rows: [] })) };
}

/**
 * Encoding keeps a name such as "A & B" whole, where a bare "&" would end the query's value. The
 * answer is passed on without defaults.
 */
export const findCompanyMatches = (name: string, getToken: TokenGetter) =>
  apiGet<CompanyMatch[]>(`/inbox/company-matches?q=${encodeURIComponent(name)}`, getToken);

export const getNextBillNumber = (getToken: TokenGetter) =>
  apiGet<{ number: string }>('/inbox/next-bill-number', getToken);
