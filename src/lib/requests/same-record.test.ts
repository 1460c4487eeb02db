import { describe, expect, it, vi } from 'vitest';
import { asShown, mergeEdits, saveOver } from './same-record';

const step = (user: number, limit = 0) => ({ user, limit });
const FORM = {
  name: 'Plan',
  note: '' as string | null,
  address: { city: 'Salem', zip: '97301' },
  layout: { logo: true, footer: true },
  steps: [step(1), step(2)],
};
type Form = typeof FORM;
const parts = { layout: 'fields', steps: ({ user }: Form['steps'][number]) => user } as const;

it.each<[string, Partial<Form>, Partial<Form>, Partial<Form>, boolean]>([
  ['keeps what either side has changed', { name: 'New' }, { note: 'Hi' }, { name: 'New', note: 'Hi' }, false],
  [
    'keeps both sides of a record’s fields',
    { layout: { logo: false, footer: true } },
    { layout: { logo: true, footer: false } },
    { layout: { logo: false, footer: false } },
    false,
  ],
  [
    'takes an address whole',
    { address: { city: 'Salem', zip: '1' } },
    { address: { city: 'Bend', zip: '97301' } },
    { address: { city: 'Salem', zip: '1' } },
    true,
  ],
  ['stops where both have changed the same text', { name: 'Mine' }, { name: 'Theirs' }, { name: 'Mine' }, true],
  ['does not stop where both have typed the same', { name: 'New' }, { name: 'New ' }, { name: 'New' }, false],
  ['takes an empty text and null for the same', { note: null, name: 'New' }, {}, { name: 'New' }, false],
  [
    'adds rows of both sides',
    { steps: [step(1), step(3), step(2)] },
    { steps: [step(1), step(2), step(4)] },
    { steps: [step(1), step(3), step(2), step(4)] },
    false,
  ],
  ['removes rows of both sides', { steps: [step(1)] }, { steps: [step(2)] }, { steps: [] }, false],
  [
    'keeps the order that the person has made',
    { steps: [step(2), step(1)] },
    { steps: [step(1), step(2), step(4)] },
    { steps: [step(2), step(4), step(1)] },
    false,
  ],
  [
    'keeps the order that a colleague has made',
    { steps: [step(1), step(2), step(3)] },
    { steps: [step(2), step(1)] },
    { steps: [step(2), step(3), step(1)] },
    false,
  ],
  [
    'keeps rows that read alike',
    { steps: [step(1), step(2, 5)] },
    { steps: [step(1), step(2), step(2, 7)] },
    { steps: [step(1), step(2, 5), step(2, 7)] },
    false,
  ],
  [
    'stops where both have changed the same row',
    { steps: [step(1, 5), step(2)] },
    { steps: [step(1, 9), step(2)] },
    { steps: [step(1, 5), step(2)] },
    true,
  ],
  [
    'stops where a removed row has been changed',
    { steps: [step(2)] },
    { steps: [step(1, 9), step(2)] },
    { steps: [step(2)] },
    true,
  ],
  [
    'stops where a changed row has been removed',
    { steps: [step(1, 5), step(2)] },
    { steps: [step(2)] },
    { steps: [step(1, 5), step(2)] },
    true,
  ],
])('a save %s', (_, typed, stored, value, clashes) => {
  const merged = mergeEdits({ shown: FORM, typed: { ...FORM, ...typed }, stored: { ...FORM, ...stored } }, parts);
  expect(merged).toEqual({ value: { ...FORM, ...value }, clashes });
});

it('a save keeps both payments named "Visit" beside one named "Visit 1"', () => {
  const items = [
    { label: 'Visit', amount: 100 },
    { label: 'Visit', amount: 200 },
    { label: 'Visit 1', amount: 300 },
  ];
  const shown = { name: 'Garden', items };
  const typed = { name: 'Park', items };
  const { value } = mergeEdits(
    { shown, typed, stored: shown },
    { items: ({ label }: (typeof items)[number]) => label },
  );
  expect(value).toEqual(typed);
});

describe('somebody who meets a colleague', () => {
  it('saves over the same text at the second press, and keeps what else has changed', async () => {
    let stored = { name: 'Theirs', note: 'Hi' };
    let [shown, typed] = [
      { name: 'Plan', note: '' },
      { name: 'Mine', note: '' },
    ];
    const save = () =>
      saveOver({
        shown,
        typed,
        read: async () => stored,
        send: async (merged) => {
          stored = merged;
        },
        show: (merged, now) => {
          [typed, shown] = [merged, now];
        },
        what: 'this plan',
      });
    await expect(save()).rejects.toThrow('A colleague has changed this plan too.');
    expect(typed).toEqual({ name: 'Mine', note: 'Hi' });
    await save();
    expect(stored).toEqual({ name: 'Mine', note: 'Hi' });
  });

  it('agrees to a changed amount only at the second press, and never after a failed read', async () => {
    let shown = { amount: 6_200, readAt: 1 };
    const read = vi.fn<() => Promise<typeof shown | null>>(async () => ({ amount: 62_000, readAt: 2 }));
    const press = () =>
      asShown({
        shown,
        read,
        sees: ({ amount }) => amount,
        show: (now) => {
          shown = now;
        },
        what: 'This invoice',
      });
    await expect(press()).rejects.toThrow('This invoice has changed since you opened it. Look at it again.');
    expect(await press()).toEqual({ amount: 62_000, readAt: 2 });
    read.mockRejectedValueOnce(new Error('No connection'));
    await expect(press()).rejects.toThrow('No connection');
    read.mockResolvedValueOnce(null);
    expect(await press()).toEqual(shown);
  });
});
