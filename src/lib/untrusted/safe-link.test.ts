import { expect, test } from 'vitest';
import { isSafeLink, typedLink } from './safe-link';

test.each([
  ['https://x.co/a?b=c#d', true],
  ['HTTP://x.co', true],
  ['mailto:ana@x.co?subject=Hi', true],
  ['tel:+15551234567', true],
  ['/bill/12', true],
  ['//x.co/logo.png', true],
  ['{{pay_link}}', true],
  ['javascript:alert(1)', false],
  [' \u0001JavaScript:alert(1)', false],
  ['java\n\tscript:alert(1)', false],
  ['vbscript:x', false],
  ['data:text/html,<script>alert(1)</script>', false],
  ['blob:https://x.co/1', false],
  ['file:///etc/passwd', false],
  ['ftp://x.co', false],
  ['https://', false],
])('following %j is safe: %s', (address, safe) => {
  expect(isSafeLink(address)).toBe(safe);
});

test.each([
  [' https://x.co/a ', 'https://x.co/a'],
  ['x.co/prices', 'https://x.co/prices'],
  ['https://http://x.co/a', 'http://x.co/a'],
  ['https://x.co/?next=https://y.co', 'https://x.co/?next=https://y.co'],
  ['https://ftp://x.co', null],
  ['x.co:8080', 'https://x.co:8080'],
  ['ana@x.co', 'mailto:ana@x.co'],
  ['tel:555123', 'tel:555123'],
  ['https://', null],
  ['ftp://x.co', null],
  ['javascript:alert(1)', null],
  ['data:text/html,hi', null],
  ['our prices', null],
  ['', null],
])('typing %j makes a link to %j', (text, link) => {
  expect(typedLink(text)).toBe(link);
});
