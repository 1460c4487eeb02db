import { expect, test } from 'vitest';
import { messagePlainText } from './message-plain-text';

test.each([
  ['<p>Sign&nbsp;here,</p><!-- draft --><p>please<br/>today.</p>', 'Sign here, please today.'],
  ['<p>Only if fee &lt; 500 and area &gt; 20.</p>', 'Only if fee < 500 and area > 20.'],
])('the note %j reads %j', (html, text) => expect(messagePlainText(html)).toBe(text));
