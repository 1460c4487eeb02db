import { announceGoogleReconnect, announceStripeReconnect, needsGoogle, needsStripe } from './reconnect';
import { announceMfaGate, needsMfaGate } from './two-step';

export const UNREACHABLE = "Plovrin can't be reached. Check your internet connection and try again.";

/** The error of every API call. Status 0 means that no response arrived. The message is meant for the user. */
export class ApiError extends Error {
  override name = 'ApiError';
  readonly status: number;
  readonly code?: string;
  constructor(status: number, message: string, code?: string) {
    super(message);
    this.status = status;
    this.code = code;
  }
}

/** Whether nobody knows what became of a request: the server has failed, or its answer was lost. */
export const isUnanswered = (failure: unknown) =>
  failure instanceof ApiError && (failure.status === 0 || failure.status >= 500);

/** Whether the person lacks a permission. A demand for two-step verification is also a 403, but does not count. */
export const isForbidden = (failure: unknown) =>
  failure instanceof ApiError && failure.status === 403 && !needsMfaGate(failure.code);

/** Turns a 403 into no rows, so that a screen made of several requests still shows the parts that may be read. */
export function emptyIfForbidden(failure: unknown): never[] {
  if (isForbidden(failure)) return [];
  throw failure;
}

/** The text for a failure about which the server says nothing. Only a write may have finished all the same. */
export function textByStatus(status: number, isRead = false): string {
  if (status >= 502 && status <= 504) {
    const advice = isRead ? 'Try again.' : 'Wait a minute, then refresh to see whether it finished.';
    return `The server took too long to answer. ${advice}`;
  }
  if (status >= 500) return 'Something went wrong on our side. Try again; if it keeps happening, contact support.';
  if (status === 413) return 'This file is too large to upload.';
  return `Something went wrong (error ${status}). Try again.`;
}

/** The first item of a validation error as a sentence, or undefined when `detail` has another shape. */
function validationText(detail: unknown): string | undefined {
  const item = Array.isArray(detail) ? (detail[0] as { msg?: unknown; loc?: unknown } | null | undefined) : undefined;
  if (typeof item?.msg !== 'string') return undefined;
  const message = item.msg.replace(/^Value error, /, '');
  const last = Array.isArray(item.loc) ? item.loc.at(-1) : undefined;
  const field = typeof last === 'string' && last !== 'body' ? last.replaceAll('_', ' ').trim() : '';
  if (!field) return message;
  const name = field.charAt(0).toUpperCase() + field.slice(1);
  return message === 'Field required' ? `${name} is required` : `${name}: ${message}`;
}

/** Turns a failed response into an `ApiError`, and raises the reconnect or two-step event that its code asks for. */
export async function errorFromResponse(
  answer: Response,
  { isRead = false, announcesGate = true } = {},
): Promise<ApiError> {
  const body = (await answer.json().catch(() => null)) as { detail?: unknown; code?: unknown } | null;
  const code = typeof body?.code === 'string' ? body.code : undefined;
  const detail = body?.detail;
  if (typeof detail === 'string' && detail) {
    if (needsGoogle(code)) announceGoogleReconnect(detail);
    if (needsStripe(code)) announceStripeReconnect(detail);
    if (announcesGate && needsMfaGate(code)) announceMfaGate();
    return new ApiError(answer.status, detail, code);
  }
  const invalid = validationText(detail);
  return invalid === undefined
    ? new ApiError(answer.status, textByStatus(answer.status, isRead))
    : new ApiError(answer.status, invalid, code);
}

/** The text that every screen shows for a caught failure. */
export function describeApiError(error: unknown): string {
  if (error instanceof Error && error.message) return error.message;
  if (error instanceof ApiError && error.status === 0) return UNREACHABLE;
  if (error instanceof ApiError && error.status === 401) return 'Your session has ended. Sign in again.';
  return 'Something went wrong. Try again.';
}
