import { expect, test } from 'vitest';
import { messageHtml } from './message-html';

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
