import { vi } from 'vitest';

/** Resets the modules and stubs the device's storage with `kept`. With null, every use of storage throws. */
export function setDevice(kept: Record<string, string> | null = {}) {
  vi.resetModules();
  const store = new Map(Object.entries(kept ?? {}));
  const guarded =
    <Args extends unknown[], Result>(act: (...args: Args) => Result) =>
    (...args: Args) => {
      if (!kept) throw new DOMException('The operation is insecure.', 'SecurityError');
      return act(...args);
    };
  vi.stubGlobal('localStorage', {
    getItem: guarded((key: string) => store.get(key) ?? null),
    setItem: guarded((key: string, value: string) => void store.set(key, value)),
    removeItem: guarded((key: string) => void store.delete(key)),
  });
  return store;
}
