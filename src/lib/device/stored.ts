type Area = 'localStorage' | 'sessionStorage';

/** Reads a stored value. Returns null also when storage is blocked, as in some private windows. */
export function readStored(key: string, area: Area = 'localStorage'): string | null {
  try {
    return globalThis[area].getItem(key);
  } catch {
    return null;
  }
}

/** Stores a value, or removes the key when `value` is null. Returns false when storage refuses. */
export function writeStored(key: string, value: string | null, area: Area = 'localStorage'): boolean {
  try {
    if (value === null) globalThis[area].removeItem(key);
    else globalThis[area].setItem(key, value);
    return true;
  } catch {
    return false;
  }
}

/** Makes a getter for a persistent id. A missing or malformed id is replaced, and kept in memory if storage fails. */
export function keptId(key: string, form: RegExp, make: () => string): () => string {
  let inMemory: string | undefined;
  return () => {
    const stored = readStored(key);
    if (stored !== null && form.test(stored)) return stored;
    inMemory ??= make();
    writeStored(key, inMemory);
    return inMemory;
  };
}
