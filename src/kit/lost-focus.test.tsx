/*
 * Runs `catchLostFocus` on a small page and takes controls away by removing, disabling or blurring
 * them. The rescue happens in a later animation frame, so the tests poll with `expectFocusOn` or,
 * where nothing should move, wait for a frame themselves.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { isFocusLost } from './focus';
import { catchLostFocus } from './lost-focus';

const byId = (id: string) => document.getElementById(id) as HTMLButtonElement;
const expectFocusOn = (id: string) => vi.waitFor(() => expect(document.activeElement?.id).toBe(id));

beforeEach(() => {
  document.body.innerHTML = `
    <main>
      <div id="steps"><button id="approve"></button><button></button></div>
      <ul><li id="first"><button id="remove"></button></li><li id="second"><button></button></li></ul>
    </main>
    <div id="dialog"><button id="confirm"></button></div>`;
  // Vitest runs a function returned here as the clean-up, so the observer and listeners end with
  // each test.
  return catchLostFocus();
});
afterEach(() => document.body.replaceChildren());

// In the last case the dialog's trail leaves the document with it, so the rescue falls back to the
// older trail of the page, passes over the removed opener and parks on 'steps'.
test.each([
  ['a button', ['approve'], ['approve'], 'steps'],
  ['a row', ['remove'], ['first'], 'second'],
  ['a dialog and its opener', ['approve', 'confirm'], ['dialog', 'approve'], 'steps'],
])('the focus stays near %s that went away', async (_, focused, removed, place) => {
  for (const id of focused) byId(id).focus();
  for (const id of removed) byId(id).remove();
  await expectFocusOn(place);
  expect(isFocusLost()).toBe(true);
});

test('the focus returns to a button that is enabled again', async () => {
  byId('approve').focus();
  byId('approve').disabled = true;
  await expectFocusOn('steps');
  byId('approve').disabled = false;
  await expectFocusOn('approve');
  expect(byId('steps').hasAttribute('tabindex')).toBe(false);
});

test('a control that was left for a moment keeps its place', async () => {
  byId('approve').focus();
  byId('approve').blur();
  byId('approve').focus();
  // Lets the microtask queued by the blur run. It finds the control focused again and keeps the
  // trail.
  await Promise.resolve();
  byId('approve').remove();
  await expectFocusOn('steps');
});

test('the focus goes to a pressed button that is disabled on the way, not back to the control that was left', async () => {
  byId('approve').focus();
  // Sent by hand, so the focus stays on 'approve' while the trail already starts at 'confirm', as
  // when a press is on its way there.
  byId('approve').dispatchEvent(new FocusEvent('focusout', { bubbles: true, relatedTarget: byId('confirm') }));
  for (const id of ['approve', 'confirm']) byId(id).disabled = true;
  await expectFocusOn('dialog');
  for (const id of ['approve', 'confirm']) byId(id).disabled = false;
  await expectFocusOn('confirm');
});

test('a focus that was given up is left alone', async () => {
  byId('approve').focus();
  byId('approve').blur();
  // Here the microtask finds the control connected but without the focus and drops all trails, so
  // the later removal starts no rescue.
  await Promise.resolve();
  byId('approve').remove();
  await Promise.resolve();
  await new Promise(requestAnimationFrame);
  expect(document.activeElement).toBe(document.body);
});
