/** The one search rule of every list and picker: the query stands somewhere in one of the fields, as it was typed. */
export function matchesQuery(query: string, ...fields: (string | null | undefined)[]) {
  const wanted = query.trim().toLowerCase();
  return wanted === '' || fields.some((field) => field?.toLowerCase().includes(wanted));
}
