/*
 * Checks that `emailDocument` keeps a mail's words and style rule while the address of another
 * server, planted in several elements and picture attributes, is gone from the result.
 */
import { expect, it } from 'vitest';
import { emailDocument } from './email-html';

it('a mail keeps its text and styles, and nothing that connects to another server', () => {
  const connecting = ['iframe', 'object', 'embed', 'link', 'template'].map((tag) => `<${tag} src="https://x.co">`);
  const pictures = '<picture><source srcset="https://x.co/a"><img srcset="https://x.co/b 2x"></picture>';
  const mail = `<style>td { color: red }</style><p>Thank you for your order.</p>${pictures}${connecting.join('')}`;
  // Parsing the result again lets the checks look at the document itself and not at the string.
  const shown = new DOMParser().parseFromString(
    emailDocument(mail, { forward: false, showsEarlier: true }),
    'text/html',
  );
  expect(shown.body.textContent).toContain('Thank you for your order.');
  expect(shown.documentElement.outerHTML).toContain('td { color: red }');
  expect(shown.documentElement.outerHTML).not.toContain('x.co');
});
