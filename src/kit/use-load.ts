import { useEffect, useEffectEvent, useInsertionEffect, useState } from 'react';
import { describeApiError } from '../lib/requests/api-error';

type LoadOptions<T> = {
  /** Gives the text of `error` for what was thrown. */
  describe?: (failure: unknown) => string;
  /** Frees a value, such as an object address, when it is replaced, comes too late, or its screen is gone. */
  release?: (value: T) => void;
  /** `onLoaded` and `onFailed` are not called for an answer that comes too late. */
  onLoaded?: (value: T) => void;
  onFailed?: (why: string) => void;
};

type Subject = readonly unknown[] | null;
/** `request` is a new object for each asking, and null while no answer is awaited. */
type State<T> = { subject: Subject; request: object | null; value?: T; error: string | null };

const startOf = <T>(subject: Subject): State<T> => ({ subject, request: subject && {}, error: null });
const isSame = (a: Subject, b: Subject) =>
  a && b ? a.length === b.length && a.every((input, at) => Object.is(input, b[at])) : a === b;

/**
 * Loads what a screen shows. `inputs` name the subject and are compared by identity: when one changes, the value is
 * gone at once and `load` is called again. While `load` is null, nothing is asked and there is no value.
 *
 *     const { value, error, reload } = useLoad(getToken && (() => getCompany(id, getToken)), [id, getToken]);
 */
export function useLoad<T>(
  load: (() => Promise<T>) | null,
  inputs: readonly unknown[],
  { describe = describeApiError, release, onLoaded, onFailed }: LoadOptions<T> = {},
) {
  const wanted = load && inputs;
  const [kept, setState] = useState(() => startOf<T>(wanted));
  const state = isSame(kept.subject, wanted) ? kept : startOf<T>(wanted);
  if (state !== kept) setState(state);
  const { subject, request, value, error } = state;

  const ask = useEffectEvent(async () => (load as () => Promise<T>)());
  const free = useEffectEvent((loaded: T) => release?.(loaded));
  const take = useEffectEvent((answered: object | null, loaded: T) => {
    if (!answered || answered !== request) return release?.(loaded);
    setState((now) => (now.request === answered ? { ...now, request: null, value: loaded } : now));
    onLoaded?.(loaded);
  });
  const fail = useEffectEvent((answered: object | null, failure: unknown) => {
    if (!answered || answered !== request) return;
    const why = describe(failure);
    setState((now) => (now.request === answered ? { ...now, request: null, error: why } : now));
    onFailed?.(why);
  });

  useEffect(() => {
    if (!request) return;
    // An answer can come after the next subject is drawn and before this effect ends, so it names its request.
    let awaited: object | null = request;
    ask().then(
      (loaded) => take(awaited, loaded),
      (failure) => fail(awaited, failure),
    );
    return () => {
      awaited = null;
    };
  }, [request]);

  // An ordinary effect also ends when a screen is only hidden, and that screen would come back with a freed value.
  useInsertionEffect(() => {
    if (value !== undefined) return () => free(value);
  }, [value]);

  /** Changes the state, unless the screen has gone on to another subject since the caller was drawn. */
  const change = (changes: (now: State<T>) => Partial<State<T>>) =>
    setState((now) => (subject && now.subject === subject ? { ...now, ...changes(now), error: null } : now));

  const reload = () => change(() => ({ request: {} }));
  // A two-step check hides the screen whose load it has refused. That load starts again when the screen is back.
  const reloadAfterFailure = useEffectEvent(() => {
    if (error !== null) reload();
  });
  useEffect(() => reloadAfterFailure(), []);

  return {
    /** The value is undefined until the first answer. It stays during a reload, and when a reload fails. */
    value,
    loading: request !== null,
    error,
    reload,
    /** Shows what a write has answered. A load under way may be older than that write, so that load starts again. */
    put: (next: T | ((now: T | undefined) => T)) =>
      change((now) => ({ value: next instanceof Function ? next(now.value) : next, request: now.request && {} })),
  };
}
export type Load<T> = ReturnType<typeof useLoad<T>>;
