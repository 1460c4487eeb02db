import { compareTexts } from '../sort';

type Value = string | null | undefined;

const shown = (value: Value) => value?.trim() || '(Blank)';

/** The distinct values of a column, sorted, as options for its filter. */
export const columnFilterValues = (values: readonly Value[]) => [...new Set(values.map(shown))].sort(compareTexts);

export const matchesColumnFilter = (value: Value, selected: readonly string[]) =>
  selected.length === 0 || selected.includes(shown(value));
