/** Deep equality for arrays, maps and plain objects. All other values are compared by identity. */
export function isEqual(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((one, index) => isEqual(one, b[index]));
  }
  if (a instanceof Map && b instanceof Map) {
    return a.size === b.size && [...a].every(([key, value]) => b.has(key) && isEqual(value, b.get(key)));
  }
  if (!isPlain(a) || !isPlain(b)) return false;
  const keys = Object.keys(a);
  return keys.length === Object.keys(b).length && keys.every((key) => key in b && isEqual(a[key], b[key]));
}

/** Whether a value is a bare record. One that another window has made has a prototype of its own. */
export function isPlain(value: unknown): value is Record<string, unknown> {
  const prototype = typeof value === 'object' && value !== null && Object.getPrototypeOf(value);
  return Boolean(prototype) && Object.getPrototypeOf(prototype) === null;
}

/** The fields in which a record differs from an earlier one. */
export const editsOf = <Row extends object>(now: Row, before: Row) =>
  Object.fromEntries(
    Object.entries(now).filter(([field, value]) => !isEqual(value, Reflect.get(before, field))),
  ) as Partial<Row>;
