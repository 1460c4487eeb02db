/*
 * Checks the three-way merge of `shown`, `typed` and `stored`, and the two functions that read a
 * record again before they act. A table of cases goes through `mergeEdits` directly. The last
 * group plays repeated presses: its `show` callbacks write back into the test's own variables, as
 * a form would, so that the next press starts from what the last one left.
 */
import { describe, expect, it, vi } from 'vitest';
import { asShown, mergeEdits, saveOver } from './same-record';

/**
 * `user` identifies a row and `limit` is its content, so `step(1, 5)` is a changed `step(1)`, not
 * a new row.
 */
const step = (user: number, limit = 0) => ({ user, limit });
const FORM = {
  name: 'Plan',
  note: '' as string | null,
  address: { city: 'Salem', zip: '97301' },
  layout: { logo: true, footer: true },
  steps: [step(1), step(2)],
};
type Form = typeof FORM;
/**
 * `name`, `note` and `address` have no entry here and are merged as single values, which is why
 * two edits to different lines of an address still clash.
 */
const parts = { layout: 'fields', steps: ({ user }: Form['steps'][number]) => user } as const;

type Case = {
  does: string;
  typed: Partial<Form>;
  /** What a colleague has stored meanwhile. */
  stored: Partial<Form>;
  /**
   * Holds just the fields that differ from `FORM` in the result. On a clash these are the typed
   * ones.
   */
  merged: Partial<Form>;
  clashes?: boolean;
};
/**
 * Row order comes from the typed list if the person reordered the rows that were there before,
 * otherwise from the stored list. The other side's new rows go behind the row they follow there.
 * With 1, 2 shown, 2, 1 typed and 1, 2, 4 stored, the typed order wins and 4 goes behind 2, giving
 * 2, 4, 1. A row missing on one side is dropped, and clashes only if the other side has changed
 * it.
 */
const cases: Case[] = [
  {
    does: 'keeps what either side has changed',
    typed: { name: 'New' },
    stored: { note: 'Hi' },
    merged: { name: 'New', note: 'Hi' },
  },
  {
    does: 'keeps both sides of a record’s fields',
    typed: { layout: { logo: false, footer: true } },
    stored: { layout: { logo: true, footer: false } },
    merged: { layout: { logo: false, footer: false } },
  },
  {
    does: 'takes an address whole',
    typed: { address: { city: 'Salem', zip: '1' } },
    stored: { address: { city: 'Bend', zip: '97301' } },
    merged: { address: { city: 'Salem', zip: '1' } },
    clashes: true,
  },
  {
    does: 'stops where both have changed the same text',
    typed: { name: 'Mine' },
    stored: { name: 'Theirs' },
    merged: { name: 'Mine' },
    clashes: true,
  },
  {
    does: 'does not stop where both have typed the same',
    typed: { name: 'New' },
    stored: { name: 'New ' },
    merged: { name: 'New' },
  },
  {
    does: 'takes an empty text and null for the same',
    typed: { note: null, name: 'New' },
    stored: {},
    merged: { name: 'New' },
  },
  {
    does: 'adds rows of both sides',
    typed: { steps: [step(1), step(3), step(2)] },
    stored: { steps: [step(1), step(2), step(4)] },
    merged: { steps: [step(1), step(3), step(2), step(4)] },
  },
  {
    does: 'removes rows of both sides',
    typed: { steps: [step(1)] },
    stored: { steps: [step(2)] },
    merged: { steps: [] },
  },
  {
    does: 'keeps the order that the person has made',
    typed: { steps: [step(2), step(1)] },
    stored: { steps: [step(1), step(2), step(4)] },
    merged: { steps: [step(2), step(4), step(1)] },
  },
  {
    does: 'keeps the order that a colleague has made',
    typed: { steps: [step(1), step(2), step(3)] },
    stored: { steps: [step(2), step(1)] },
    merged: { steps: [step(2), step(3), step(1)] },
  },
  {
    does: 'keeps rows that read alike',
    typed: { steps: [step(1), step(2, 5)] },
    stored: { steps: [step(1), step(2), step(2, 7)] },
    merged: { steps: [step(1), step(2, 5), step(2, 7)] },
  },
  {
    does: 'stops where both have changed the same row',
    typed: { steps: [step(1, 5), step(2)] },
    stored: { steps: [step(1, 9), step(2)] },
    merged: { steps: [step(1, 5), step(2)] },
    clashes: true,
  },
  {
    does: 'stops where a removed row has been changed',
    typed: { steps: [step(2)] },
    stored: { steps: [step(1, 9), step(2)] },
    merged: { steps: [step(2)] },
    clashes: true,
  },
  {
    does: 'stops where a changed row has been removed',
    typed: { steps: [step(1, 5), step(2)] },
    stored: { steps: [step(2)] },
    merged: { steps: [step(1, 5), step(2)] },
    clashes: true,
  },
];
it.each(cases)('a save $does', ({ typed, stored, merged, clashes = false }) => {
  // A field that a case leaves out equals `FORM` on that side and so counts as untouched there.
  const states = { shown: FORM, typed: { ...FORM, ...typed }, stored: { ...FORM, ...stored } };
  expect(mergeEdits(states, parts)).toEqual({ value: { ...FORM, ...merged }, clashes });
});

// Rows are matched through a map, which holds one row per key, so two equal labels need different
// keys. Only the name is edited here, yet a shared key would drop a payment from the saved list.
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
    // Builds its argument anew at each press, because `show` replaces both `shown` and `typed`.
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
    // The name went from "Plan" to "Mine" here and to "Theirs" there, so nothing is sent. The note
    // was not touched here, so the stored "Hi" moves into the form.
    await expect(save()).rejects.toThrow('A colleague has changed this plan too.');
    expect(typed).toEqual({ name: 'Mine', note: 'Hi' });
    // "Theirs" is now what was shown, so the stored name no longer counts as changed and "Mine" is
    // sent without a clash.
    await save();
    expect(stored).toEqual({ name: 'Mine', note: 'Hi' });
  });

  it('agrees to a changed amount only at the second press, and never after a failed read', async () => {
    // `readAt` differs between the reads but is not part of what `sees` returns, so it can't stop
    // a press.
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
    // The first press put 62,000 into `shown`, so this one finds the same amount and returns the
    // row it has just read.
    expect(await press()).toEqual({ amount: 62_000, readAt: 2 });
    read.mockRejectedValueOnce(new Error('No connection'));
    // The error of the read passes straight through, so the caller gets no row to act on, even
    // though the amount was agreed to before.
    await expect(press()).rejects.toThrow('No connection');
    read.mockResolvedValueOnce(null);
    // Null means that the record is gone, and the shown row is returned instead of an error, so
    // the caller can carry on.
    expect(await press()).toEqual(shown);
  });
});
