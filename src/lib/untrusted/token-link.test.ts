import { expect, test } from 'vitest';
import { SITE_HOST } from '../build-settings';
import { pageOnThisOrigin } from './token-link';

test.each([
  [' https://api.example/sign/a?b=1#c ', 'http://localhost:5173/app', 'http://localhost:5173/sign/a?b=1#c'],
  ['https://api.example/sign/a', `https://beta.${SITE_HOST}/app`, `https://beta.${SITE_HOST}/sign/a`],
  ['https://api.example/sign/a', `https://not${SITE_HOST}/app`, 'https://api.example/sign/a'],
  ['https://api.example/bill/a', 'http://localhost/app', 'https://api.example/bill/a'],
  ['https://api.example/sign/a', 'capacitor://localhost/app', 'capacitor://localhost/sign/a'],
  ['https://', 'http://localhost/app', 'https://'],
  ['  ', 'http://localhost/sign/a', ''],
])('the link "%s" on the page %s is "%s"', (link, page, shown) => {
  expect(pageOnThisOrigin(link, '/sign/', page)).toBe(shown);
});
