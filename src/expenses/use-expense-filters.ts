import { useState } from 'react';
import { emptySelection } from '../kit/list/selection';

/** The list's search, status chip and selection. The Money section holds them, so that they last until it is left. */
export function useExpenseFilters() {
  const [search, setSearch] = useState('');
  const [status, setStatus] = useState('all');
  const [selected, setSelected] = useState(emptySelection);
  return { search, setSearch, status, setStatus, selected, setSelected };
}
export type ExpenseFilters = ReturnType<typeof useExpenseFilters>;
