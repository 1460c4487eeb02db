type Area = 'localStorage' | 'sessionStorage';

/** What the device keeps under a key. Private windows and blocked storage throw: they read as nothing kept. */
export function readStored(key: string, area: Area = 'localStorage'): string | null {
  try {
    return globalThis[area].getItem(key);
  } catch {
    return null;
  }
}

/** Keeps a text, or removes it with null. False when the device refuses. */
export function writeStored(key: string, value: string | null, area: Area = 'localStorage'): boolean {
  try {
    if (value === null) globalThis[area].removeItem(key);
    else globalThis[area].setItem(key, value);
    return true;
  } catch {
    return false;
  }
}

/** An id that the device keeps for good: the stored one when it has the form, else a new one, held in memory if need be. */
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
