/**
 * The new value, with each part of the old one that says the same left in its place. An answer of the server is new in
 * every part: without this, one changed row draws all of them again.
 */
export function keepEqual<T>(before: T, now: T): T {
  return kept(before, now) as T;
}

function kept(before: unknown, now: unknown): unknown {
  if (Object.is(before, now)) return before;
  if (Array.isArray(before) && Array.isArray(now)) {
    // A record is the same one wherever it stands.
    const records = new Map(before.map((one) => [idOf(one), one]));
    const merged = now.map((one, index) => kept(idOf(one) === undefined ? before[index] : records.get(idOf(one)), one));
    return before.length === merged.length && merged.every((one, index) => Object.is(one, before[index]))
      ? before
      : merged;
  }
  if (before instanceof Map && now instanceof Map) {
    const merged = new Map([...now].map(([key, value]) => [key, kept(before.get(key), value)]));
    return before.size === now.size && [...merged].every(([key, value]) => isIn(before, key, value)) ? before : merged;
  }
  if (isPlain(before) && isPlain(now)) {
    const merged = Object.fromEntries(Object.entries(now).map(([key, value]) => [key, kept(before[key], value)]));
    const isSame = Object.entries(merged).every(([key, value]) => key in before && Object.is(value, before[key]));
    return isSame && Object.keys(before).length === Object.keys(merged).length ? before : merged;
  }
  return now;
}

const isIn = (map: Map<unknown, unknown>, key: unknown, value: unknown) =>
  map.has(key) && Object.is(map.get(key), value);

const isPlain = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;

const idOf = (value: unknown) => (isPlain(value) ? value.id : undefined);
