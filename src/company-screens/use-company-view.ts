import { useState } from 'react';
import { type CompanyFilters, NO_FILTERS } from '../companies/company-rules';
import { emptySelection, type Selection } from '../kit/list/selection';
import { useSortState } from '../kit/list/sort';

/** The list's view state, such as filters and selection. It is kept while a company is open. */
export function useCompanyView() {
  const [filters, setFilters] = useState<CompanyFilters>(NO_FILTERS);
  const [selected, setSelected] = useState<Selection>(emptySelection);
  const [outcome, setOutcome] = useState('');
  return { filters, setFilters, selected, setSelected, outcome, setOutcome, ...useSortState('activity') };
}
export type CompanyView = ReturnType<typeof useCompanyView>;
