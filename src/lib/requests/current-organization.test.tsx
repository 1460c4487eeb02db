/*
 * Checks how tabs that share one localStorage, but each have their own sessionStorage, settle on
 * an organization. Writing the localStorage key directly stands for another tab, and dispatched
 * events then set off the listeners that the module put on the window.
 */
import { fireEvent } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import {
  clearCurrentOrganizationId,
  getCurrentOrganizationId,
  ORG_STORAGE_KEY,
  setCurrentOrganizationId,
  setShownOrganization,
} from './current-organization';

afterEach(() => {
  // The shown organization is a variable of the module, so clearing both storages would not keep
  // it out of the next test.
  setShownOrganization(null);
  clearCurrentOrganizationId();
});

it.each([
  ['a press', () => fireEvent.pointerDown(document.body)],
  ['a key', () => fireEvent.keyDown(document.body)],
  ['a return to the tab', () => fireEvent.focus(window)],
])('new tabs open the organization of the tab that was used last: %s', (_, use) => {
  setShownOrganization({ id: 7 });
  localStorage.setItem(ORG_STORAGE_KEY, '9'); // Another tab was used.
  use();
  expect(localStorage.getItem(ORG_STORAGE_KEY)).toBe('7');
});

it('stays with the tab while the page has yet to learn which one it shows', () => {
  setShownOrganization({ id: 7 });
  localStorage.setItem(ORG_STORAGE_KEY, '9');
  setShownOrganization(null);
  expect(getCurrentOrganizationId()).toBe(7);
});

it('never shows an organization again that Back brings up after another was chosen in this tab', () => {
  const reload = vi.spyOn(window.location, 'reload').mockImplementation(() => {});
  const comeBack = () => window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }));
  setShownOrganization({ id: 7 });
  localStorage.setItem(ORG_STORAGE_KEY, '9');
  // sessionStorage still says 7, as the page does, so the 9 in localStorage doesn't count.
  comeBack();
  expect(reload).not.toHaveBeenCalled();
  // This puts 9 into sessionStorage while the page still shows 7, and that mismatch causes the
  // reload.
  setCurrentOrganizationId(9);
  comeBack();
  expect(reload).toHaveBeenCalledOnce();
});
