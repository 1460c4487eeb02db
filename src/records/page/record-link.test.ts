/*
 * Checks the exact URL that each combination of record kind, id and organization leads to.
 */
import { expect, test } from 'vitest';
import { type RecordKind, recordPath } from './record-link';

// An id of digits alone gains the `live-` prefix, except for files and expense reports, while
// `live-12` is left as it is. Organization 0 is falsy, so it adds no `org`.
test.each<[RecordKind, number | string, number | undefined, string]>([
  ['file', 7, 5, '/app/documents?doc=7&org=5'],
  ['company', 12, undefined, '/app/companies?company=live-12'],
  ['company', '12', 0, '/app/companies?company=live-12'],
  ['work', 'live-12', 5, '/app/work?work=live-12&org=5'],
  ['invoice', 'inv-m1x-9&a', 5, '/app/money?invoice=inv-m1x-9%26a&org=5'],
  ['bill', 3, 5, '/app/money?section=bills&bill=live-3&org=5'],
  ['expense_report', 3, 5, '/app/money?section=payables&expense=3&org=5'],
])('%s %s in organization %s opens at %s', (kind, id, organization, path) => {
  expect(recordPath(kind, id, organization)).toBe(path);
});
