/*
 * Checks that the sample data is consistent and that the starting workspace is built from it
 * without altering it. The seed and the ledger are walked together, since records of one refer to
 * ids of the other.
 */
import { expect, it } from 'vitest';
import { PLATFORM_SEED } from '../state/sample/seed';
import { SAMPLE_LEDGER } from './sample-ledger';
import { hydrateReceivables, sampleWorkspace } from './sample-workspace';

type Fields = Record<string, unknown>;

/**
 * Yields objects at any depth, parents before children. Arrays are walked but not yielded. Data
 * with a cycle would never end the walk.
 */
function* recordsIn(value: unknown): Generator<Fields> {
  if (typeof value !== 'object' || value === null) return;
  if (!Array.isArray(value)) yield value as Fields;
  for (const part of Object.values(value)) yield* recordsIn(part);
}

it('refers only to companies, works, contacts, members and order lines that exist, by their own names', () => {
  const { companies, works, contacts, teamMembers } = PLATFORM_SEED;
  const name = (list: { id: string; name: string }[]) => new Map(list.map((each) => [each.id, each.name]));
  const lines = new Map(SAMPLE_LEDGER.sources.flatMap((source) => source.lines.map(({ id, sku }) => [id, sku])));
  // `id` names the field that refers to something, and `label` the field that may repeat its name
  // in the same record.
  const kinds = [
    { id: 'companyId', label: 'companyName', known: name(companies) },
    { id: 'supplierId', label: 'supplierName', known: name(companies) },
    { id: 'workId', label: 'workName', known: name(works) },
    { id: 'billingContactId', label: '', known: name(contacts) },
    { id: 'sourceLineId', label: 'sku', known: lines },
  ];
  let checked = 0;
  for (const record of recordsIn([PLATFORM_SEED, SAMPLE_LEDGER])) {
    for (const { id, label, known } of kinds) {
      const key = record[id];
      if (typeof key !== 'string' || !key) continue;
      expect(known.has(key), `${id} ${key}`).toBe(true);
      if (label in record) expect(record[label]).toBe(known.get(key));
      checked += 1;
    }
  }
  // Guards against a test that passes because it found nothing to check, for example after a field
  // was renamed.
  expect(checked).toBeGreaterThan(60);
  const members = name(teamMembers);
  expect(PLATFORM_SEED.teams.flatMap(({ memberIds }) => memberIds).filter((id) => !members.has(id))).toEqual([]);
  const overdue = PLATFORM_SEED.notifications.find(({ invoiceId }) => invoiceId)?.invoiceId;
  // Also fails if no notification names an invoice, since `overdue` is then undefined.
  expect(SAMPLE_LEDGER.docs.map(({ invoiceId }) => invoiceId)).toContain(overdue);
});

it('starts with the ledger, without works and purchases, and leaves the sample as it was', () => {
  // Must be copied before the call, or the copy would already contain the change it should reveal.
  const before = structuredClone(PLATFORM_SEED);
  const start = sampleWorkspace();
  expect(start).toMatchObject({ works: [], purchaseOrders: [], purchaseRequests: [], ar: { hydrated: true } });
  expect(start.invoiceTemplate).toMatchObject({ senderName: 'Larkmoor Ops', companyCity: 'Portland' });
  // `toBe` compares identity: data that is already loaded comes back as the same object.
  expect(hydrateReceivables(start)).toBe(start);
  expect(PLATFORM_SEED).toEqual(before);
});
