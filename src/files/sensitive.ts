import type { MeRecord } from '../auth/me';
import { API_BASE_URL } from '../lib/build-settings';
import { ApiError, describeApiError } from '../lib/requests/api-error';

export const EMPLOYEE_DOCUMENT_KINDS = [
  { id: 'w4', label: 'Form W-4' },
  { id: 'i9', label: 'Form I-9' },
  { id: 'direct_deposit', label: 'Direct deposit authorization' },
  { id: 'tax_form', label: 'Other tax form' },
] as const;

type Kind = string | null | undefined;

export const employeeKindLabel = (kind: Kind) => EMPLOYEE_DOCUMENT_KINDS.find(({ id }) => id === kind)?.label;

/** Whether documents of this kind always hold a taxpayer or bank account number. */
export const isSensitiveKind = (kind: Kind) => kind === 'w9' || employeeKindLabel(kind) !== undefined;

/** No role has this right by default, so only the server's explicit list can grant it. */
export const maySeeSensitive = (me: MeRecord | null | undefined) =>
  me?.user.permissions?.includes('view_sensitive_documents') ?? false;

export type SensitiveReadiness = 'no_permission' | 'enroll' | 'verify' | 'ready';

/** What the person still lacks to open sensitive documents. */
export function sensitiveReadiness(me: MeRecord | null | undefined): SensitiveReadiness {
  if (!maySeeSensitive(me)) return 'no_permission';
  if (!me?.mfa?.enrolled) return 'enroll';
  return me.mfa.verified ? 'ready' : 'verify';
}

export const SENSITIVE_ERROR_TEXT = {
  sensitive_document:
    "This document holds a taxpayer or bank account number. Your role can't open it. An administrator can tick “View sensitive documents” for your role in Settings → Roles.",
  mfa_enrollment_required:
    'Sensitive documents need two-step verification. Turn it on in Settings → My account, then try again.',
  mfa_required: 'Enter the code from your authenticator app to open sensitive documents.',
  sensitive_unavailable: "This document can't be opened or stored securely right now. Try again in a few minutes.",
  sensitive_upload: 'This document holds a taxpayer or bank number, so it has to be uploaded securely through Plovrin.',
};

/** The line shown in place of a sensitive document that the person can't open. */
export function lockedLine(readiness: SensitiveReadiness): string {
  if (readiness === 'enroll') return SENSITIVE_ERROR_TEXT.mfa_enrollment_required;
  if (readiness === 'verify') return SENSITIVE_ERROR_TEXT.mfa_required;
  return 'Locked: holds a taxpayer or bank account number.';
}

/** The text for a caught failure wherever a sensitive file may be involved. */
export function describeSensitiveError(error: unknown): string {
  const code = error instanceof ApiError ? error.code : undefined;
  return Object.entries(SENSITIVE_ERROR_TEXT).find(([known]) => known === code)?.[1] ?? describeApiError(error);
}

type SignerDocument = { id: number; filename: string; status?: string };

/** The name of a document's signed copy. */
export const signedCopyFilename = (filename: string) =>
  `${(filename.trim() || 'document.pdf').replace(/\.pdf$/i, '')}-signed.pdf`;

/** The links at which a signer gets the signed copies, without a sign-in. */
export const signerCopies = (token: string, documents?: readonly SignerDocument[] | null) =>
  (documents ?? [])
    .filter(({ status }) => status === 'signed')
    .map(({ id, filename }) => ({
      filename: signedCopyFilename(filename),
      url: `${API_BASE_URL}/sign/${encodeURIComponent(token)}/signed-pdf/${id}`,
    }));

export const holdsSensitiveFields = (documents?: readonly { fields: readonly { sensitive?: boolean }[] }[] | null) =>
  documents?.some(({ fields }) => fields.some(({ sensitive }) => sensitive)) ?? false;
