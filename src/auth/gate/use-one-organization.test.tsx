import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import {
  ORG_STORAGE_KEY,
  setCurrentOrganizationId,
  setShownOrganization,
} from '../../lib/requests/current-organization';
import { useOneOrganization } from './use-one-organization';

const reload = vi.spyOn(window.location, 'reload').mockImplementation(() => {});
beforeEach(() => reload.mockClear());
afterEach(() => setShownOrganization(null));

it.each([
  ['another tab selects another organization', 1, '9'],
  ['another tab writes the same one', 0, '7'],
])('when %s, the page loads anew %d times', (_, times, newValue) => {
  renderHook(useOneOrganization);
  window.dispatchEvent(new StorageEvent('storage', { key: ORG_STORAGE_KEY, oldValue: '7', newValue }));
  expect(reload).toHaveBeenCalledTimes(times);
});

it('never shows an organization again that Back brings up after another was selected', () => {
  renderHook(useOneOrganization);
  const comeBack = () => window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }));
  setCurrentOrganizationId(7);
  setShownOrganization({ id: 7 });
  comeBack();
  expect(reload).not.toHaveBeenCalled();
  setCurrentOrganizationId(9);
  comeBack();
  expect(reload).toHaveBeenCalledOnce();
});
