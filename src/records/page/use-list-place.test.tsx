/*
 * Swaps a list for one record, then another, then the list again, and checks the scroll position
 * and focus after the steps.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { useListPlace } from './use-list-place';

function Bills({ openId }: { openId: string | null }) {
  return (
    <main>
      <div ref={useListPlace(openId)}>
        {openId === null &&
          ['a', 'b'].map((id) => (
            <p key={id} data-row={id}>
              <button type="button">{id}</button>
            </p>
          ))}
      </div>
    </main>
  );
}

test('every record opens at its top, and the list comes back where it was left', () => {
  const { rerender } = render(<Bills openId={null} />);
  const page = screen.getByRole('main');
  const scroll = (to: number) => {
    page.scrollTop = to;
    // The hook notes the list's position in its scroll listener, so the event is sent by hand.
    fireEvent.scroll(page);
  };
  scroll(500);
  rerender(<Bills openId="a" />);
  expect(page.scrollTop).toBe(0);
  scroll(300);
  rerender(<Bills openId="b" />);
  expect(page.scrollTop).toBe(0);
  scroll(200);
  rerender(<Bills openId={null} />);
  // The 300 and 200 scrolled inside the records are not remembered, because the listener is
  // attached only while the list is shown.
  expect(page.scrollTop).toBe(500);
  expect(document.activeElement?.textContent).toBe('b');
});
