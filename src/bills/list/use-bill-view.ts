import { useState } from 'react';
import { useDateFilters } from '../../kit/list/filters/use-date-filters';
import { emptySelection } from '../../kit/list/selection';
import { useSortState } from '../../kit/list/sort';
import type { BillFilters } from './use-bill-rows';

export const NO_FILTERS: Omit<BillFilters, 'dates'> = { statuses: [], vendors: [], search: '' };

/** The list's view state, such as filters and selection. It is kept while a bill is open. */
export function useBillView() {
  const [filters, setFilters] = useState(NO_FILTERS);
  const [dates, setDates] = useDateFilters();
  const [selected, setSelected] = useState(emptySelection);
  return { filters, setFilters, dates, setDates, selected, setSelected, ...useSortState('due') };
}
export type BillView = ReturnType<typeof useBillView>;
