/*
 * Checks where a reader ends up when rows arrive or a message is held. The layout is simulated:
 * ten rows of 100 in a view of 300 put the bottom at 700, and each test then drives the keeper by
 * hand through scroll events and `restore`.
 */
import { expect, onTestFinished, test } from 'vitest';
import { keepScroll } from './scroll-keeper';

const ROW = 100;
const VIEW = 300;

/** A list of ten rows, with the measures that a browser's layout would give it. */
function openList() {
  const scroller = document.body.appendChild(document.createElement('div'));
  onTestFinished(() => scroller.remove());
  const content = scroller.appendChild(document.createElement('div'));
  let top = 0;
  Object.defineProperties(scroller, {
    clientHeight: { value: VIEW },
    scrollHeight: { get: () => content.children.length * ROW },
    scrollTop: {
      get: () => top,
      set(wanted: number) {
        // Caps the position as a browser does, so a scroll to the full height of 1000 lands on
        // 1000 - 300 = 700.
        top = Math.min(wanted, scroller.scrollHeight - VIEW);
      },
    },
  });
  function row(id: number) {
    const article = document.createElement('article');
    article.dataset.messageId = String(id);
    return Object.defineProperties(article, {
      offsetHeight: { value: ROW },
      offsetTop: { get: () => [...content.children].indexOf(article) * ROW },
    });
  }
  content.append(...Array.from({ length: 10 }, (_, id) => row(id)));
  const keeper = keepScroll(scroller, content);
  onTestFinished(keeper.stop);
  keeper.restore();
  return {
    keeper,
    top: () => top,
    scrollTo(wanted: number) {
      top = wanted;
      scroller.dispatchEvent(new Event('scroll'));
    },
    add(where: 'append' | 'prepend') {
      content[where](row(99));
      keeper.restore();
    },
  };
}

// At 621 there are 1000 - 621 - 300 = 79 pixels below, under the limit of 80, so the reader
// follows; at 620 there are exactly 80.
test.each([
  [621, 'append', 800],
  [620, 'append', 620],
  [0, 'prepend', 100],
] as const)('a reader at %i of 700 who gets a row by %s ends at %i', (before, where, after) => {
  const list = openList();
  expect(list.top()).toBe(700);
  list.scrollTo(before);
  list.keeper.restore();
  expect(list.top()).toBe(before);
  list.add(where);
  expect(list.top()).toBe(after);
});

test('an own send goes to the bottom, unless a message is held in view', () => {
  const { keeper, top, add } = openList();
  // Row 4 starts at 400 and is centred at 400 - (300 - 100) / 2 = 300.
  keeper.hold(4);
  add('append');
  keeper.toBottom();
  expect(top()).toBe(300);
  keeper.hold(null);
  keeper.toBottom();
  expect(top()).toBe(800);
});
