/*
 * Tests `useLoad` with promises that are settled by hand, so that answers can come late, out of
 * order or after unmounting. `start` renders the hook and records what was asked, drawn and
 * released. A request is answered by its place in the order of asking, not by its subject's id.
 */
import { act, renderHook } from '@testing-library/react';
import { Activity } from 'react';
import { expect, it } from 'vitest';
import { deferred } from '../../tests/deferred';
import { useLoad } from './use-load';

function start(firstId: number | null) {
  const asked: ReturnType<typeof deferred<string>>[] = [];
  const released: string[] = [];
  const drawn: string[] = [];
  const ask = () => {
    const request = deferred<string>();
    asked.push(request);
    return request.promise;
  };
  let mode: 'visible' | 'hidden' = 'visible';
  const hook = renderHook(
    (id) => {
      const load = useLoad(id === null ? null : ask, [id], { release: (value) => released.push(value) });
      // Notes every run of the render function, so a stale value is caught even in a pass that
      // React throws away.
      drawn.push(`${id}: ${load.value}`);
      return load;
    },
    { initialProps: firstId, wrapper: ({ children }) => <Activity mode={mode}>{children}</Activity> },
  );
  function hideAndShow() {
    // The loop assigns the outer `mode`, which the wrapper reads on each rerender. It draws
    // `firstId` again, so it suits only tests that have not moved to another subject.
    for (mode of ['hidden', 'visible'] as const) hook.rerender(firstId);
  }
  const answer = (at: number, value: string) => act(async () => asked[at]?.resolve(value));
  return { ...hook, asked, released, drawn, answer, hideAndShow };
}

it('asks once for each subject and never draws the value of another', async () => {
  const { result, rerender, asked, drawn, answer } = start(null);
  expect(result.current.loading).toBe(false);
  rerender(1);
  rerender(1);
  await answer(0, 'one');
  expect(result.current).toMatchObject({ value: 'one', loading: false });
  const { put: putOfFirst } = result.current;
  rerender(2);
  rerender(3);
  // Index 2 is the request for subject 3. The answer for subject 2 comes after it and must be
  // dropped, as must the `put` that was taken while subject 1 was drawn.
  await answer(2, 'three');
  await answer(1, 'two');
  act(() => putOfFirst('one, saved'));
  rerender(null);
  expect(asked).toHaveLength(3);
  expect(new Set(drawn.filter((one) => !one.endsWith('undefined')))).toEqual(new Set(['1: one', '3: three']));
});

it('keeps the value through a reload and its failure, and tries again', async () => {
  const { result, asked, answer } = start(1);
  await answer(0, 'old');
  act(() => result.current.reload());
  expect(result.current).toMatchObject({ value: 'old', loading: true });
  await act(async () => asked[1]?.reject(new Error('Out of order.')));
  expect(result.current).toMatchObject({ value: 'old', loading: false, error: 'Out of order.' });
  act(() => result.current.reload());
  await answer(2, 'new');
  expect(result.current).toMatchObject({ value: 'new', error: null });
});

it('loads again only what had failed when a hidden screen shows again', async () => {
  const { result, asked, answer, hideAndShow } = start(1);
  await act(async () => asked[0]?.reject(new Error('Enter the code.')));
  hideAndShow();
  await answer(1, 'one');
  expect(result.current).toMatchObject({ value: 'one', error: null });
  // Nothing has failed this time, so the count stays at two: the refused load and its retry.
  hideAndShow();
  expect(asked).toHaveLength(2);
});

it('does not let a load from before a write undo what the write answered', async () => {
  const { result, answer } = start(1);
  await answer(0, 'old');
  act(() => result.current.reload());
  // `put` during a reload starts a third request, which stays unanswered here. The second one is
  // thereby outdated, so its 'old' can't replace 'old, saved'.
  act(() => result.current.put((now) => `${now}, saved`));
  await answer(1, 'old');
  expect(result.current.value).toBe('old, saved');
});

it('releases each value once: replaced, late, or left behind', async () => {
  const { result, rerender, unmount, released, answer } = start(1);
  await answer(0, 'replaced');
  act(() => result.current.reload());
  // A reload keeps the old value on screen, so it may be freed only when the next answer replaces
  // it.
  expect(released).toEqual([]);
  await answer(1, 'of the first subject');
  rerender(2);
  await answer(2, 'shown last');
  act(() => result.current.reload());
  unmount();
  // Unmounting has already freed 'shown last'. This answer was never shown, so it is freed on
  // arrival.
  await answer(3, 'late');
  expect(released).toEqual(['replaced', 'of the first subject', 'shown last', 'late']);
});
