import type { State } from './state';

/** Makes a memoized selector: `compute` runs again only when one of the inputs changes. */
export function derived<Inputs extends unknown[], Value>(
  inputs: { [Index in keyof Inputs]: (state: State) => Inputs[Index] },
  compute: (...values: Inputs) => Value,
): (state: State) => Value {
  let last: { values: unknown[]; value: Value } | undefined;
  return (state) => {
    const values = inputs.map((input) => input(state)) as Inputs;
    if (!last || values.some((value, index) => value !== last?.values[index])) {
      last = { values, value: compute(...values) };
    }
    return last.value;
  };
}
