/*
 * Tests that typed text outlives its screen, belongs to one person, and makes the browser ask
 * before the page goes. The stores live in a module-level map that is shared by all tests here, so
 * each test uses its own person, and text left waiting by one would affect `browserAsks` in the
 * next.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { browserAsks } from '../../tests/question';
import { forgetTyped, TypedContext, typedBy, useTyped } from './use-typed';

function Comment() {
  const [text, setText] = useTyped('comment', '');
  return <input value={text} onChange={({ target }) => setText(target.value)} />;
}
function signInAs(person: string) {
  const { unmount } = render(
    <TypedContext value={typedBy(person)}>
      <Comment />
    </TypedContext>,
  );
  // Signing out is only an unmount: the person's store stays in the map, and signing in again
  // finds it.
  return { signOut: unmount, field: screen.getByRole<HTMLInputElement>('textbox') };
}

it('waits for its writer after a sign-out by mistake, and the browser asks before it goes', async () => {
  const { signOut, field } = signInAs('ana');
  expect(browserAsks()).toBe(false);
  await userEvent.type(field, 'Call them');
  signOut();
  expect(browserAsks()).toBe(true);

  const bo = signInAs('bo');
  expect(bo.field.value).toBe('');
  bo.signOut();
  const ana = signInAs('ana');
  expect(ana.field.value).toBe('Call them');
  // The cleared text equals the start value '', so it no longer counts as work, although its entry
  // remains.
  await userEvent.clear(ana.field);
  expect(browserAsks()).toBe(false);
});

it('goes with the record that it is about', async () => {
  const typed = typedBy('dee');
  const waiting = (value: string) => ({ value, isWork: true });
  // One name is the beginning of the other. Names are matched by their ending, including the space
  // before it, so forgetting live-7 must leave live-77 alone.
  typed.setState({ 'comment on work live-7': waiting('Call'), 'comment on work live-77': waiting('Ask') });
  forgetTyped('work live-7');
  expect(Object.keys(typed.getState())).toEqual(['comment on work live-77']);
  forgetTyped('work live-77');
  expect(browserAsks()).toBe(false);
});

it('lets a mail program open without a question, since the page stays', async () => {
  // Only `Date` is faked, so real timers keep running for the libraries. Moving the clock 1001 ms
  // past the click brings the question back.
  vi.useFakeTimers({ toFake: ['Date'] });
  const { field } = signInAs('cy');
  fireEvent.change(field, { target: { value: 'Call them' } });
  render(<a href="mailto:help@x.co">Help</a>);
  fireEvent.click(screen.getByRole('link'));
  expect(browserAsks()).toBe(false);
  vi.advanceTimersByTime(1001);
  expect(browserAsks()).toBe(true);
  vi.useRealTimers();
});
