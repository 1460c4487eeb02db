import { type ComponentType, lazy, type ReactNode } from 'react';

export type LateScreen<Props = object> = ((props: Props) => ReactNode) & {
  /** Fetches the code and tells whether it has arrived. After a failure, the next call or showing tries again. */
  fetch: () => Promise<boolean>;
  /** Whether `fetch` has brought the code. */
  isHere: () => boolean;
};

type Module<Props> = { default: ComponentType<Props> };

/** A thenable that resolves synchronously. A real promise resolves a microtask later, which makes React suspend. */
// biome-ignore lint/suspicious/noThenProperty: React's `lazy` accepts any thenable.
const known = <T,>(value: T) => ({ then: (take: (value: T) => void) => take(value) }) as Promise<T>;

const failed = new Set<() => void>();
const missingCode = new WeakSet<object>();

/** Whether an error came from code that could not be loaded. After a release, an open page asks for files that are gone. */
export const isMissingCode = (error: unknown) => error instanceof Object && missingCode.has(error);

/** Call before rendering a failed page again: `lazy` caches a failed import for good and would never retry it. */
export function forgetFailures() {
  for (const forget of failed) forget();
  failed.clear();
}

/**
 * A component whose code loads on first render, or earlier through `fetch`. Prefetched code renders at once, whereas a
 * plain `lazy` would show the fallback first and hold the component back for 300 ms.
 */
export function late<Props extends object>(load: () => Promise<ComponentType<Props>>): LateScreen<Props> {
  let ahead: Module<Props> | undefined;
  const fetch = async () => {
    try {
      ahead ??= { default: await load() };
      return true;
    } catch {
      return false;
    }
  };
  const begin = () =>
    lazy(() => {
      if (ahead) return known(ahead);
      return load().then(
        (component) => ({ default: component }),
        (failure) => {
          failed.add(() => {
            Screen = begin();
          });
          missingCode.add(failure);
          throw failure;
        },
      );
    });
  let Screen = begin();
  return Object.assign((props: Props) => <Screen {...props} />, { fetch, isHere: () => ahead !== undefined });
}
