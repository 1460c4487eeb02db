const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

/** Compares what was sent with what is stored, field by field. Fields that only `stored` has don't count. */
function matches(stored: unknown, sent: unknown, isSame: (stored: unknown, sent: unknown) => boolean): boolean {
  if (isSame(stored, sent)) return true;
  if (!isObject(stored) || !isObject(sent)) return false;
  if (Array.isArray(sent) && !(Array.isArray(stored) && stored.length === sent.length)) return false;
  return Object.entries(sent).every(
    ([name, value]) => value === undefined || matches(Reflect.get(stored, name), value, isSame),
  );
}

export const plain = (value: unknown) => (typeof value === 'string' ? value.trim() : (value ?? ''));

/** Whether `stored` has all that was `sent`. Servers trim texts, and store an empty text as null. */
export const holds = (stored: unknown, sent: unknown) => matches(stored, sent, (a, b) => plain(a) === plain(b));

const HALF_A_CENT = 0.005 + 1e-9;
const lowerCased = (value: unknown) => String(plain(value)).toLowerCase();

/**
 * Whether a new record agrees in all that it shows of what was `sent`. A server rounds amounts, changes the case of
 * addresses, and fills in what was left empty.
 */
export const agrees = (row: unknown, sent: unknown) =>
  matches(row, sent, (a, b) => {
    if (typeof a === 'number' && typeof b === 'number') return Math.abs(a - b) <= HALF_A_CENT;
    return a === undefined || lowerCased(b) === '' || (typeof b !== 'object' && lowerCased(a) === lowerCased(b));
  });
