/*
 * Checks that plain text in a note is escaped and split into paragraphs, that text already holding
 * a tag or entity is not escaped again, and that images without a loadable source disappear.
 */
import { expect, test } from 'vitest';
import { plainTextToHtml, stripUnsafeImages } from './note-html';

test.each([
  ['One\ntwo\n\n\nThree', '<p>One<br>two</p><p>Three</p>'],
  [' ', '<p><br></p>'],
  ['1 < 2 & 3', '<p>1 &lt; 2 &amp; 3</p>'],
  ['Salt &AMP; pepper', '<p>Salt &AMP; pepper</p>'],
  ['<b\n>Hello', '<b\n>Hello'],
])('the note %j becomes %j', (text, html) => expect(plainTextToHtml(text)).toBe(html));

test('only images with a source that a page can load stay', () => {
  const kept = `<IMG alt="" src='https://a.example/b.png'>`;
  // An unquoted source counts as none, because the pattern reads quoted values alone.
  const dropped = '<img src=" CID:1"><img src="file:///a"><img src="#"><img src=""><img src=a.png><img>';
  expect(stripUnsafeImages(dropped + kept)).toBe(kept);
});
