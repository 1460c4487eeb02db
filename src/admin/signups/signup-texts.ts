const FEATURE_LABELS = new Map([
  ['contracts', 'Contracts'],
  ['invoices', 'Invoices'],
  ['follow_ups', 'Follow-ups'],
  ['expenses', 'Expenses'],
  ['approvals', 'Approvals'],
  ['esignatures', 'E-signatures'],
]);

export const featureNames = (keys: string[]) => keys.map((key) => FEATURE_LABELS.get(key) ?? key).join(', ');

export function truncateNote(text: string, limit = 80) {
  const letters = [...text.trim()];
  return letters.length > limit ? `${letters.slice(0, limit - 1).join('')}…` : letters.join('') || '—';
}

/** A visitor typed the address: unencoded, "?bcc=…" in it would add fields to the administrator's mail. */
export const mailLink = (email: string) => `mailto:${encodeURIComponent(email.toWellFormed()).replace('%40', '@')}`;
