/*
 * Checks both directions of the message conversion: typed text into HTML, and stored HTML back
 * into readable text.
 */
import { expect, test } from 'vitest';
import { emailPlainText, messageHtml } from './message-html';

test.each([
  ['Hi Ana,\n\nsee below\nKim', '<p>Hi Ana,</p><p>see below<br>Kim</p>'],
  ['Hi\r\n\r\n\r\nAna\r\nKim', '<p>Hi</p><p>Ana<br>Kim</p>'],
  ['', '<p><br></p>'],
  [' \n\n ', '<p><br></p>'],
  ['a < b & c > d', '<p>a &lt; b &amp; c &gt; d</p>'],
  ['Ask Ana <ana@x.co> or <https://x.co>', '<p>Ask Ana &lt;ana@x.co&gt; or &lt;https://x.co&gt;</p>'],
])('the text %j becomes %s', (text, html) => {
  expect(messageHtml(text)).toBe(html);
});

test('reads a logged message as text', () => {
  // The closing tags around the empty paragraph and its `<br>` give three line breaks in a row,
  // which are cut to two.
  expect(emailPlainText('<p>A&nbsp;&amp; <b>B</b><BR/>&lt;c&gt;</p><p><br></p><p>D</p>')).toBe('A & B\n<c>\n\nD');
  expect(emailPlainText('<ul><li><p>A</p></li><li>B</li></ul><h2>C</h2>D')).toBe('A\nB\nC\nD');
});
