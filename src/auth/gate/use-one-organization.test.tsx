/*
 * Plays another tab's choice of organization by changing the stored one and sending the browser
 * events by hand. The reload is a mock, so its calls tell when the hook would load the page anew.
 */
import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { writeAddress } from '../../lib/address-bar';
import { setAtStake } from '../../lib/leaving';
import {
  ORG_STORAGE_KEY,
  setCurrentOrganizationId,
  setShownOrganization,
} from '../../lib/requests/current-organization';
import { useOneOrganization } from './use-one-organization';

/**
 * The hook defers its reload with a timer, so a check without this pause would come too early.
 */
const rest = () => new Promise((resolve) => setTimeout(resolve, 5));
const reload = vi.spyOn(window.location, 'reload').mockImplementation(() => {});
beforeEach(() => reload.mockClear());
afterEach(() => setShownOrganization(null));

it.each([
  ['selects another organization', 1, 9, false],
  ['selects another organization and something is half typed here', 0, 9, true],
  ['selects the same one again', 0, 7, false],
])('when another tab %s, the next page of this one loads anew %d times', async (_, times, selected, isTyping) => {
  setAtStake(reload, isTyping);
  renderHook(useOneOrganization);
  setShownOrganization({ id: 7 });
  setCurrentOrganizationId(selected);
  // Browsers send this event only to the other tabs, so the test has to dispatch it itself.
  window.dispatchEvent(new StorageEvent('storage', { key: ORG_STORAGE_KEY }));
  // Replacing the address keeps the place in history, so it doesn't count as going on to another
  // page. The push below does: with 7 shown and 9 stored it reloads, unless something is at stake.
  writeAddress('/app?corrected', 'replace');
  await rest();
  expect(reload).not.toHaveBeenCalled();
  writeAddress('/app/work', 'push');
  await rest();
  expect(reload).toHaveBeenCalledTimes(times);
});

it('never shows an organization again that Back brings up after another was selected', () => {
  renderHook(useOneOrganization);
  const comeBack = () => window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }));
  setCurrentOrganizationId(7);
  setShownOrganization({ id: 7 });
  comeBack();
  expect(reload).not.toHaveBeenCalled();
  // Only the stored choice changes; the page still shows 7, so the next restore finds the two
  // apart.
  setCurrentOrganizationId(9);
  comeBack();
  expect(reload).toHaveBeenCalledOnce();
});
