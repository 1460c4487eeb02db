/*
 * Pins down how `applyToEach` runs and what it reports, and how `bulkResultMessage` words that
 * report.
 */
import { describe, expect, test } from 'vitest';
import { applyToEach, bulkResultMessage } from './bulk';

describe('a bulk change', () => {
  test('goes one by one and survives failures', async () => {
    const log: string[] = [];
    const result = await applyToEach(['a', 'b', 'c', 'd', 'e'], async (id) => {
      log.push(`${id} starts`);
      // Gives up the turn, so that items running in parallel would log `b starts` before `a ends`.
      await Promise.resolve();
      log.push(`${id} ends`);
      if (id !== 'c') throw new Error(`${id} is locked`);
    });
    expect(log).toEqual(['a', 'b', 'c', 'd', 'e'].flatMap((id) => [`${id} starts`, `${id} ends`]));
    // `failed` holds all four ids, but `errors` stops at three messages, and the final text quotes
    // the first.
    expect(result).toEqual({
      updated: 1,
      failed: ['a', 'b', 'd', 'e'],
      errors: ['a is locked', 'b is locked', 'd is locked'],
    });
    expect(bulkResultMessage(result)).toBe('Updated 1. Skipped 4. a is locked');
  });

  test('has a reason also for failures that give none', async () => {
    const result = await applyToEach(['a'], () => Promise.reject(new Error('')));
    expect(bulkResultMessage(result)).toBe('Updated 0. Skipped 1. Could not update');
    expect(bulkResultMessage(await applyToEach(['a', 'b', 'c'], () => {}))).toBe('Updated 3.');
  });
});
