import { useState } from 'react';
import { useDateFilters } from '../../kit/list/filters/use-date-filters';
import { emptySelection } from '../../kit/list/selection';
import { useSortState } from '../../kit/list/sort';

/** What a person has set in the invoice list. Whoever holds it keeps it while an invoice is open in place of the list. */
export function useInvoiceView() {
  const [search, setSearch] = useState('');
  const [clients, setClients] = useState<string[]>([]);
  const [dates, setDates] = useDateFilters();
  const [selected, setSelected] = useState(emptySelection);
  return { search, setSearch, clients, setClients, dates, setDates, selected, setSelected, ...useSortState('due') };
}
export type InvoiceView = ReturnType<typeof useInvoiceView>;
