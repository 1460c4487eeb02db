import { useState } from 'react';
import { emptySelection, type Selection } from '../../kit/list/selection';
import { useSortState } from '../../kit/list/sort';
import { NO_PROJECT_FILTERS } from './project-rows';

/** What the person has chosen in the list: the search, the filters, the order and the ticks. Kept while a project is open. */
export function useProjectView() {
  const [filters, setFilters] = useState(NO_PROJECT_FILTERS);
  const [selected, setSelected] = useState<Selection>(emptySelection);
  return { filters, setFilters, selected, setSelected, ...useSortState('last') };
}
export type ProjectView = ReturnType<typeof useProjectView>;
