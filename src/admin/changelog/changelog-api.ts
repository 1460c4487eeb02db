import { isApiConfigured } from '../../lib/build-settings';
import { send, type TokenGetter } from '../../lib/requests/api';
import { ApiError, errorFromResponse, UNREACHABLE } from '../../lib/requests/api-error';
import { mergeEdits } from '../../lib/requests/same-record';
import { apiChange, apiRemove } from '../../lib/requests/writes';

/** `day` is YYYY-MM-DD. */
export type ChangelogDay = { day: string; items: string[]; updated_at?: string | null };

export async function fetchChangelog(): Promise<ChangelogDay[]> {
  if (!isApiConfigured) throw new ApiError(0, UNREACHABLE);
  const answer = await send('/changelog', { headers: { Accept: 'application/json' } });
  if (!answer.ok) throw await errorFromResponse(answer, { isRead: true });
  const days: (Pick<ChangelogDay, 'day' | 'updated_at'> & { items?: string[] | null })[] = await answer.json();
  return days.map((day) => ({ ...day, items: day.items ?? [] }));
}

const storedDay = async (day: string) => (await fetchChangelog()).find((one) => one.day === day);

export const readChangelogLines = async (day: string) => (await storedDay(day))?.items ?? [];

/** Stores the lines that were `typed` since `shown`. What another operator has written meanwhile stays. */
export async function saveChangelogDay(day: string, shown: string[], typed: string[], getToken: TokenGetter) {
  const states = { shown: { items: shown }, typed: { items: typed }, stored: { items: await readChangelogLines(day) } };
  const { value } = mergeEdits(states, { items: (line) => line });
  await apiChange('PUT', `/changelog/${day}`, value, getToken, { read: () => storedDay(day) });
}

export const removeChangelogDay = (day: string, getToken: TokenGetter) =>
  apiRemove(`/changelog/${day}`, getToken, async () => (await storedDay(day)) !== undefined);
