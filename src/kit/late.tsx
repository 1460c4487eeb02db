import { type ComponentType, lazy } from 'react';

type Module<Props> = { default: ComponentType<Props> };

/** An answer that is there already. A promise would tell it only in the next moment. */
// biome-ignore lint/suspicious/noThenProperty: React takes whatever has one
const known = <T,>(value: T) => ({ then: (take: (value: T) => void) => take(value) }) as Promise<T>;

const failed = new Set<() => void>();

/** Before a page is drawn again: React remembers for good that a screen's code did not arrive, and would not fetch it. */
export function forgetFailures() {
  for (const forget of failed) forget();
  failed.clear();
}

/**
 * A screen whose code comes when it is first shown, or ahead of that with `fetch`. What is there already shows at once:
 * with a plain `lazy`, React would show the fallback first and hold the screen back for 300 ms.
 */
export function late<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let ahead: Module<Props> | undefined;
  const fetch = async () => {
    try {
      ahead = { default: await load() };
    } catch {
      // It matters only to somebody who opens the screen: then it is fetched again.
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
          throw failure;
        },
      );
    });
  let Screen = begin();
  return Object.assign((props: Props) => <Screen {...props} />, { fetch });
}
