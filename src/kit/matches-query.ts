/** The search rule of every list and picker: one of the fields contains the whole query, ignoring case. */
export function matchesQuery(query: string, ...fields: (string | null | undefined)[]) {
  const wanted = query.trim().toLowerCase();
  return wanted === '' || fields.some((field) => field?.toLowerCase().includes(wanted));
}
