/*
 * Checks the name, website and industry guessed from a typed address, and that the logo's letter
 * is escaped.
 */
import { expect, it } from 'vitest';
import { guessOrganization } from './extract-details';

// The last row has nothing before its dot, so the label falls back to `company` while the website
// keeps the bare `.example`.
it.each([
  ['HTTPS://www.Blue-Cloud.example/about/', 'Blue Cloud Inc', 'HTTPS://www.Blue-Cloud.example/about', 'Technology'],
  [' corner_shop-llc.example/x ', 'Corner Shop Llc', 'https://corner_shop-llc.example', 'Retail'],
  ['.example', 'Company Inc', 'https://.example', 'Professional services'],
])('guesses a company from %s', (typed, name, website, industry) => {
  expect(guessOrganization(typed)).toMatchObject({ name, website, industry });
});

it('keeps a typed name from becoming markup in the logo', () => {
  expect(decodeURIComponent(guessOrganization('<script>.example').logoUrl)).toContain('>&#60;</text>');
});
