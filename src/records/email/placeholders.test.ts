import { expect, it } from 'vitest';
import { messageHtml } from './message-html';
import { fillMessage, fillPlaceholders } from './placeholders';

it('fills known placeholders, also with nothing, and leaves the others', () => {
  expect(fillPlaceholders('{{ a }}{{b}}{{constructor}}', { a: '$&', b: '' })).toBe('$&{{constructor}}');
});

it.each([
  ['Hi {{name}}', '<a href="https://evil.example">Pay here</a>'],
  ['Hi <{{name}}', 'b>bold'],
  ['<p>Hi {{name}}</p>', '<img src=x> & "Sons"'],
  ['<p title="{{name}}">Hi {{name}}</p>', '"><a href="https://evil.example">'],
])('a value stays text in %s', (template, name) => {
  const body = document.createElement('div');
  body.innerHTML = messageHtml(fillMessage(template, { name }));
  expect(body.textContent).toContain(name);
  expect([...body.querySelectorAll('*')].map(({ tagName }) => tagName)).toEqual(['P']);
});
