/*
 * Pins down what is guessed from a file's name, namely its document type and the party it
 * concerns, and how records are ranked against a wanted name.
 */
import { expect, it } from 'vitest';
import { closestByName, guessDocumentType, partyNameFromFileName } from './document-types';

it.each([
  ['Acme MSA 2024.pdf', 'ar_contract'],
  ['acme_msa.pdf', 'other'],
  ['Master_Services_Agreement.pdf', 'ar_contract'],
  ['vendor-agreement.docx', 'ap_contract'],
  ['contract.pdf', 'other'],
  ['scan.pdf', 'other'],
  ['Invoice # 12 and sow .pdf', 'bill'],
  ['Receipt.png', 'receipt'],
  ['Approach to pricing.pdf', 'bill'],
])('tells the type of %s from its name: %s', (name, type) => expect(guessDocumentType(name)).toBe(type));

// The name `scan.pdf` alone gives `other`, as the table above shows, so `bill` can come only from
// the text.
it('tells the type from the text where the name says nothing', () => {
  expect(guessDocumentType('scan.pdf', 'Amount Due: $40')).toBe('bill');
});

// Underscores turn into spaces, and words such as "MSA", "Signed" or a year drop out. A name with
// nothing left gives undefined, and the five-word name keeps four.
it.each([
  ['Acme_Corp_MSA_2024-v2.pdf', 'Acme Corp'],
  ['Signed Final.pdf', undefined],
  ['Harbor Lane Supply Holdings Group.pdf', 'Harbor Lane Supply Holdings'],
  ['Invoice 12345.pdf', '12345'],
  ['Osterby Books', 'Osterby Books'],
])('finds the party in %s: %s', (name, party) => expect(partyNameFromFileName(name)).toBe(party));

it('ranks records by how close their names come', () => {
  const rows = ['Beta', 'Corp Partners', 'ACME', 'Acme Corporation West', 'acme corp'].map((name) => ({ name }));
  const names = (wanted?: string) => closestByName(rows, wanted).map(({ name }) => name);
  // A match that differs only in letter case comes first, and "Beta", which shares no word, is
  // left out.
  expect(names('Acme Corp')).toEqual(['acme corp', 'ACME', 'Acme Corporation West', 'Corp Partners']);
  expect(names()).toEqual([]);
  // Neither the curly apostrophe nor the "LLC" ending may prevent a match.
  expect(closestByName([{ name: 'Kelly’s' }], 'Kellys, LLC')).toHaveLength(1);
});
