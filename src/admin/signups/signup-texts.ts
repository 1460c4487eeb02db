import { EARLY_ACCESS_FEATURES } from '../../site/early-access/early-access-api';

const FEATURE_LABELS = new Map(EARLY_ACCESS_FEATURES.map(({ key, label }) => [key, label]));

export const featureNames = (keys: string[]) => keys.map((key) => FEATURE_LABELS.get(key) ?? key).join(', ');

export function truncateNote(text: string, limit = 80) {
  const letters = [...text.trim()];
  return letters.length > limit ? `${letters.slice(0, limit - 1).join('')}…` : letters.join('') || '—';
}

/** A visitor typed the address: unencoded, "?bcc=…" in it would add fields to the administrator's mail. */
export const mailLink = (email: string) => `mailto:${encodeURIComponent(email).replace('%40', '@')}`;
