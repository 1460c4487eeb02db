/*
 * Checks how companies that share a name get a detail added to it, while a unique name stays as it
 * is.
 */
import { expect, it } from 'vitest';
import { withDistinctNames } from './distinct-names';

it('tells companies of one name apart by e-mail address, and those that this leaves alike by billing address', () => {
  const billingAddress = { line1: '4 Mill Lane', city: 'Salem', state: 'MA', postalCode: '01970', country: 'US' };
  // Case and the style of apostrophe do not count, so three rows share a name. Two still match
  // after the e-mail pass.
  const rows = [
    { name: "Elm's", emails: ['elm@x.co', 'books@x.co'], billingAddress },
    { name: 'ELM’S', emails: ['vic@x.co'], billingAddress },
    { name: "Elm's", emails: ['vic@x.co'] },
    { name: 'Oak', emails: ['oak@x.co'], billingAddress },
  ];
  const shown = withDistinctNames(rows).map(({ name }) => name);
  expect(shown).toEqual([
    "Elm's · elm@x.co",
    'ELM’S · vic@x.co · 4 Mill Lane, Salem, MA 01970',
    "Elm's · vic@x.co",
    'Oak',
  ]);
});
