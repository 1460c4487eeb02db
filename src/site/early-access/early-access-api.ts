import { isApiConfigured } from '../../lib/build-settings';
import { send } from '../../lib/requests/api';
import { ApiError, errorFromResponse, UNREACHABLE } from '../../lib/requests/api-error';
import { getRecaptchaToken } from './recaptcha';

export const EARLY_ACCESS_FEATURES = [
  { key: 'contracts', label: 'Contracts' },
  { key: 'invoices', label: 'Invoices' },
  { key: 'follow_ups', label: 'Follow-ups' },
  { key: 'expenses', label: 'Expenses' },
  { key: 'approvals', label: 'Approvals' },
  { key: 'esignatures', label: 'E-signatures' },
];

export type EarlyAccessRequest = {
  name: string;
  company: string;
  email: string;
  /** Null while the question is unanswered. */
  isDecisionMaker: boolean | null;
  /** Keys of `EARLY_ACCESS_FEATURES`, in the order in which they were chosen. */
  features: string[];
  notes: string;
  photo?: File;
  source: string;
};

/** The tag under which a signup is stored, from the "src" of the link that led to the page. */
export function earlyAccessSource(value: string | null | undefined) {
  const tag = (value ?? '').trim().toLowerCase();
  return /^[a-z0-9][a-z0-9._-]{0,63}$/.test(tag) ? tag : 'direct';
}

export async function submitEarlyAccess(request: EarlyAccessRequest) {
  const { email, name, company, source, notes, isDecisionMaker, features, photo } = request;
  if (!email.trim()) throw new ApiError(0, 'Email is required');
  if (!isApiConfigured) throw new ApiError(0, UNREACHABLE);
  const token = await getRecaptchaToken().catch(() => {
    throw new ApiError(0, 'Could not verify you are human. Try again.');
  });
  const fields = {
    email,
    name,
    company,
    source,
    is_decision_maker: String(isDecisionMaker ?? ''),
    interested_features: features.length > 0 ? JSON.stringify(features) : '',
    notes,
    recaptcha_token: token ?? '',
  };
  const body = new FormData();
  for (const [field, value] of Object.entries(fields)) if (value.trim()) body.append(field, value.trim());
  if (photo?.size) body.append('photo', photo);
  const answer = await send('/early-access', { method: 'POST', body, headers: { Accept: 'application/json' } });
  if (!answer.ok) throw await errorFromResponse(answer);
}
