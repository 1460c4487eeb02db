import { expect, it } from 'vitest';
import { isSameParty, matchParty } from './parties';

it.each([
  ['Corvane Brewing', 'Corvane Brewing, LLC'],
  ['The O’Brien & Sons Co.', "O'Brien and Sons, Inc."],
  ['Café Noir GmbH & Co. KG', 'Cafe\u0301 Noir'],
  ['Weiss–Mora L.L.C.', 'Weiss-Mora'],
  ['Noor A. Lund', 'Noor Lund'],
  ['The Limited', 'The Limited, Inc.'],
])('%s is %s', (one, other) => {
  expect([isSameParty(one, other), isSameParty(other, one)]).toEqual([true, true]);
});

it.each([
  ['Halverd Electric', 'Halverd & Finch'],
  ['Noor A. Lund', 'Noor B. Lund'],
  ['Osterby', 'Osterby Books'],
  ['Mora', 'Mora & Co. Bakery'],
  ['', ''],
  ['—', '…'],
])('%s is not %s', (one, other) => {
  expect([isSameParty(one, other), isSameParty(other, one)]).toEqual([false, false]);
});

it.each([
  ['Corvane Brewing, LLC', ['Corvane Brewing', 'corvane brewing, llc '], 1],
  ['Osterby Books LLC', ['Art', 'Osterby Books'], 1],
  ['Osterby Books LLC', ['Osterby'], 0],
  ['Smart Parts LLC', ['Art'], undefined],
  ['Harbor Labs, Inc.', ['Harbor Supply', 'Harbor Labs'], 1],
  ['Harbor', ['Harbor Supply', 'Harbor Labs'], 'several'],
  ['Cobalt', ['Co'], undefined],
  ['Mora Inc.', ['Mora', 'Mora LLC'], 'several'],
  ['Mora', ['Mora', 'Mora'], 'several'],
])('%s among %j', (name, names, at) => {
  const parties = names.map((one) => ({ name: one }));
  const { match, isAmbiguous } = matchParty(parties, name);
  expect(isAmbiguous ? 'several' : match && parties.indexOf(match)).toBe(at);
});
