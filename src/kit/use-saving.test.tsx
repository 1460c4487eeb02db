/*
 * Tests `useSaving` around the moments when a write and its screen fall out of step: two presses
 * before a redraw, a dialog closed before the answer, a screen that is only hidden. Most writes
 * wait on a promise that the test settles itself, so the state in between can be checked.
 */
import { act, renderHook } from '@testing-library/react';
import { Activity } from 'react';
import { expect, it, vi } from 'vitest';
import { deferred } from '../../tests/deferred';
import { Dialog } from './pop-ups/Dialog';
import { registerTell } from './pop-ups/tell';
import { useSaving } from './use-saving';

it('sends one of two presses in the same tick, names its button, and is free again afterwards', async () => {
  const answer = deferred();
  const send = vi.fn(() => answer.promise);
  const { result } = renderHook(() => useSaving());
  const { save } = result.current;
  // Both calls use the `save` of the same render, whose state still says free. Only the lock in a
  // ref can refuse the second one.
  act(() => void Promise.all([save(send, 'approve'), save(send, 'reject')]));
  expect(send).toHaveBeenCalledOnce();
  expect(result.current).toMatchObject({ busy: true, busyWith: 'approve' });
  await act(async () => answer.resolve());
  expect(result.current).toMatchObject({ busy: false, busyWith: undefined });
  expect(await act(() => save(send))).toBe(true);
});

it('tells a failure until the next try, and can stay busy after a success', async () => {
  const onDone = vi.fn();
  const { result } = renderHook(() => useSaving({ onDone, staysBusy: true, describe: (why) => `No: ${why}` }));
  expect(await act(() => result.current.save(() => Promise.reject('taken')))).toBe(false);
  expect(result.current).toMatchObject({ busy: false, error: 'No: taken' });
  expect(onDone).not.toHaveBeenCalled();
  await act(() => result.current.save(() => {}));
  // With `staysBusy` the lock is kept too, so a further `save` would be refused. The failure above
  // did unlock, or this second try could not have run.
  expect(result.current).toMatchObject({ busy: true, error: null });
  expect(onDone).toHaveBeenCalledOnce();
});

it('says in a notice what was refused after its dialog was closed, and why', async () => {
  const why = 'The invoice is void.';
  const tell = vi.fn();
  registerTell(tell);
  const answer = deferred();
  const { result, unmount } = renderHook(() => useSaving(), {
    wrapper: ({ children }) => (
      <Dialog title="Record payment" onClose={() => {}}>
        {children}
      </Dialog>
    ),
  });
  // The save is not awaited, because it can't settle before `answer` does. The dialog's title is
  // read as the save starts, so the notice can still name it after unmounting.
  act(() => void result.current.save(() => answer.promise));
  unmount();
  await act(async () => answer.reject(new Error(why)));
  expect(tell).toHaveBeenCalledExactlyOnceWith(`Not saved in “Record payment”: ${why}`, why);
  // The registration outlives the test, so it is taken back here.
  registerTell(null);
});

// A hidden `Activity` ends ordinary effects but not insertion effects, so a hidden screen still
// counts as mounted and `onDone` runs. After unmounting it must not run.
it.each([
  ['hidden', 1],
  ['gone', 0],
])('a dialog that is %s when the answer comes is closed %i times', async (fate, times) => {
  const onDone = vi.fn();
  const answer = deferred();
  let mode: 'visible' | 'hidden' = 'visible';
  const { result, rerender, unmount } = renderHook(() => useSaving({ onDone }), {
    wrapper: ({ children }) => <Activity mode={mode}>{children}</Activity>,
  });
  act(() => void result.current.save(() => answer.promise));
  mode = 'hidden';
  rerender();
  if (fate === 'gone') unmount();
  await act(async () => answer.resolve());
  expect(onDone).toHaveBeenCalledTimes(times);
});
