import { createContext, type SetStateAction, use, useState } from 'react';
import { createStore, useStore } from 'zustand';
import { isEqual } from '../lib/is-equal';
import { setAtStake } from '../lib/leaving';

/** `isWork` tells whether the browser should ask before the value goes. */
type Typed = Record<string, { value: unknown; isWork: boolean }>;

/** What people have typed and not sent yet, by its name. */
export function createTyped() {
  const store = createStore<Typed>(() => ({}));
  store.subscribe((all) =>
    setAtStake(
      store,
      Object.values(all).some(({ isWork }) => isWork),
    ),
  );
  return store;
}

const kept = new Map<string, ReturnType<typeof createTyped>>();

/** What this person has typed since the page was loaded. It is there again after a sign-out by mistake. */
export function typedBy(person: string) {
  const typed = kept.get(person) ?? createTyped();
  kept.set(person, typed);
  return typed;
}

/** Drops what was typed about something that is deleted, such as 'work live-7'. The names of such texts end with it. */
export function forgetTyped(about: string) {
  for (const typed of kept.values()) {
    const others = Object.entries(typed.getState()).filter(([name]) => !name.endsWith(` ${about}`));
    typed.setState(Object.fromEntries(others), true);
  }
}

/** Without a provider, what is typed goes with its screen. */
export const TypedContext = createContext<ReturnType<typeof createTyped> | null>(null);

/** Whether something is waiting under a name when the screen opens. */
export function useIsWaiting(name: string) {
  const store = use(TypedContext);
  const [isWaiting] = useState(() => store?.getState()[name]?.isWork === true);
  return isWaiting;
}

/**
 * Like `useState`, but what was typed is there again when the person comes back to the screen. It needs a name of its
 * own that ends with what it is about, such as 'comment on work live-7'. `isWork` tells which values are worth a question before the page is closed.
 */
export function useTyped<T>(name: string, start: T, isWork?: (value: T) => boolean) {
  const [own] = useState(createTyped);
  const store = use(TypedContext) ?? own;
  const valueIn = (all: Typed) => (all[name] ? (all[name].value as T) : start);
  const value = useStore(store, valueIn);
  const change = (next: SetStateAction<T>) =>
    store.setState((all) => {
      const typed = next instanceof Function ? next(valueIn(all)) : next;
      return { [name]: { value: typed, isWork: isWork?.(typed) ?? !isEqual(typed, start) } };
    });
  return [value, change] as const;
}
