/*
 * Checks that filled-in values stay literal text, whether the template is plain text or HTML.
 */
import { expect, it } from 'vitest';
import { fillMessage, fillPlaceholders } from './placeholders';

it('fills known placeholders, also with nothing, and leaves the others', () => {
  // `$&` would insert the match if the replacement were a string, and `constructor` is found on
  // every plain object unless only own properties count.
  expect(fillPlaceholders('{{ a }}{{b}}{{constructor}}', { a: '$&', b: '' })).toBe('$&{{constructor}}');
});

it.each([
  ['Hi {{name}}', 'Ana & Sons', 'Hi Ana & Sons'],
  ['Hi {{name}}', '<a href=x>Pay</a>', '<p>Hi &lt;a href=x&gt;Pay&lt;/a&gt;</p>'],
  ['Hi <{{name}}', 'b>bold', '<p>Hi &lt;b&gt;bold</p>'],
  ['<p>Hi {{name}}</p>', '<img> & Sons', '<p>Hi &lt;img&gt; &amp; Sons</p>'],
  ['<p title="{{name}}">Hi</p>', '" onclick="x', '<p title="&quot; onclick=&quot;x">Hi</p>'],
])('in %s, the value %s stays text', (template, name, message) => {
  expect(fillMessage(template, { name })).toBe(message);
});
