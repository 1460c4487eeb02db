import { createContext, type SetStateAction, use, useState } from 'react';
import { createStore, useStore } from 'zustand';

/** What people have typed and not sent yet, by its name. */
export const createTyped = () => createStore<Record<string, unknown>>(() => ({}));

/** Without a provider, what is typed goes with its screen. */
export const TypedContext = createContext<ReturnType<typeof createTyped> | null>(null);

/**
 * Like `useState`, but what was typed is there again when the person comes back to the screen. It needs a name of its
 * own, such as 'comment on live-7'.
 */
export function useTyped<T>(name: string, start: T) {
  const [own] = useState(createTyped);
  const store = use(TypedContext) ?? own;
  const valueIn = (all: Record<string, unknown>) => (name in all ? (all[name] as T) : start);
  const value = useStore(store, valueIn);
  const change = (next: SetStateAction<T>) =>
    store.setState((all) => ({ [name]: next instanceof Function ? next(valueIn(all)) : next }));
  return [value, change] as const;
}
