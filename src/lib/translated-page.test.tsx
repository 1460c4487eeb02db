import { render } from '@testing-library/react';
import { Fragment, type ReactNode } from 'react';
import { beforeAll, expect, test } from 'vitest';
import { followTranslation } from './translated-page';

// The browser's own methods: a translation runs apart from the page's scripts.
const { insertBefore, removeChild } = Node.prototype;

/** Puts what the browser would show in place of each new text: here, the same in capitals. */
function translate(page: Element, way: 'Chrome' | 'Edge') {
  const walker = document.createTreeWalker(page, NodeFilter.SHOW_TEXT);
  const texts: Node[] = [];
  while (walker.nextNode()) texts.push(walker.currentNode);
  for (const text of texts) {
    const parent = text.parentNode;
    if (!parent || parent.nodeName === 'FONT' || !text.textContent) continue;
    const font = document.createElement('font');
    insertBefore.call(parent, font, text);
    if (way === 'Edge') {
      insertBefore.call(font, text, null);
    } else {
      font.textContent = text.textContent.toUpperCase();
      removeChild.call(parent, text);
    }
  }
}

const shownIn = (page: Element) => page.innerHTML.replace(/<\/?font>/g, '').toUpperCase();
/** Lets what watches the page do its work. */
const settled = () => new Promise((resolve) => setTimeout(resolve));

const keyed = (...names: string[]) =>
  names.map((name) => (
    <Fragment key={name}>
      {name}
      <br />
    </Fragment>
  ));
const SCREENS: Record<string, ReactNode> = {
  'an amount': <p>Amount due {'$0.00'}</p>,
  'another amount': <p>Amount due {'$901.00'}</p>,
  'no amount yet': <p>Amount due {''}</p>,
  'a mark before the text': (
    <p>
      <b>!</b>Amount due {'$901.00'}
    </p>
  ),
  'no text': <p>{null}</p>,
  'a list': <p>{keyed('ana', 'finn', 'kim')}</p>,
  'a list in another order': <p>{keyed('kim', 'ana', 'lea', 'finn')}</p>,
  nothing: null,
};
const names = Object.keys(SCREENS);
const changes = names.flatMap((from) => names.filter((to) => to !== from).map((to) => ({ from, to })));

beforeAll(followTranslation);

test('a page that nobody translates keeps the methods of the browser', async () => {
  render(SCREENS['a list']).rerender(SCREENS['an amount']);
  await settled();
  expect(Node.prototype).toMatchObject({ insertBefore, removeChild });
});

test.for(['Chrome', 'Edge'] as const)('a page that %s translates shows what React draws', async (way) => {
  for (const { from, to } of changes) {
    const { container: page, rerender, unmount } = render(SCREENS[from]);
    translate(page, way);
    await settled();
    for (const next of [to, from]) {
      rerender(SCREENS[next]);
      await settled();
      translate(page, way);
      await settled();
      const plain = render(SCREENS[next]);
      expect(shownIn(page), `${from}, then ${next}`).toBe(shownIn(plain.container));
      plain.unmount();
    }
    unmount();
  }
});

test('a link that the translation has moved into a sentence stays when the sentence changes', async () => {
  const sentence = (amount: string) => (
    <p>
      Pay {amount}
      <a href="/terms">our terms</a>
    </p>
  );
  const { container: page, rerender } = render(sentence('$5'));
  translate(page, 'Chrome');
  await settled();
  const link = page.querySelector('a') as Element;
  page.querySelectorAll('font')[1]?.append(link);
  rerender(sentence('$7'));
  await settled();
  expect(shownIn(page)).toBe('<P>PAY $7<A HREF="/TERMS">OUR TERMS</A></P>');
  rerender(<p>Pay {'$7'}</p>);
  expect(shownIn(page)).toBe('<P>PAY $7</P>');
});

test('a message that somebody edits keeps its own coloured words', async () => {
  const { container: page } = render(<div translate="no">Dear Ana</div>);
  const message = page.firstElementChild as Element;
  const [text] = message.childNodes as unknown as [Text];
  const coloured = document.createElement('font');
  coloured.textContent = 'Kind regards';
  // "Undo" and "Redo" put texts and elements in each other's place, as a translation does.
  text.before(coloured);
  text.remove();
  await settled();
  coloured.before(text);
  await settled();
  expect(message.textContent).toBe('Dear AnaKind regards');
});
