import { expect, it } from 'vitest';
import type { Choices } from './invoice-form';
import { initialChoices } from './invoice-form';
import { blankLine, lineFromApi } from './lines/invoice-lines';
import { type EditorState, type Found, withReading } from './readings';

const file = (name: string) => new File(['x'], name);
const opened: EditorState = { choices: initialChoices({ firstCustomerId: 'live-1' }), lines: [blankLine()] };
const found = (name: string | undefined, companyId: string | undefined, values: Partial<Choices>): Found => ({
  ...{ isContract: false, name, companyId, values, file: file(`${name}.pdf`) },
  lines: [lineFromApi({ description: name })],
});
const shown = ({ choices, lines }: EditorState) => ({
  ...{ companyId: choices.companyId, po: choices.poNumber, notes: choices.notes, terms: choices.terms },
  files: choices.attachments.map(({ name }) => name),
  lines: lines.map(({ description }) => description),
});

const first = withReading(
  opened,
  found('Osterby', 'live-2', { poNumber: '77', notes: 'Ring twice', terms: 'Net 7' }),
  false,
);

it('takes out what a document of another customer has filled in, except where the person has edited since', () => {
  const edited = { ...first, choices: { ...first.choices, notes: 'Ring once' } };
  const next = withReading(edited, { ...found('Quill', 'live-3', {}), lines: undefined }, false);
  expect(shown(next)).toEqual({
    ...{ companyId: 'live-3', po: '', notes: 'Ring once', terms: undefined, files: ['Quill.pdf'], lines: [''] },
  });
});

it.each([
  ['the same customer', 'Osterby Books', 'live-2'],
  ['nobody', undefined, undefined],
])('adds a document that names %s to the first', (_, name, companyId) => {
  const linked = { ...first, choices: { ...first.choices, workId: 'live-9' } };
  const next = withReading(linked, found(name, companyId, { poNumber: '78' }), false);
  expect(shown(next)).toMatchObject({ companyId: 'live-2', po: '78', notes: 'Ring twice' });
  expect(next.choices.workId).toBe('live-9');
  expect(next.choices.attachments).toHaveLength(2);
});

it('replaces a contract by the next one, also of the same customer', () => {
  const contract = { ...found('Osterby', 'live-2', { currency: 'EUR' }), isContract: true };
  const next = withReading(
    withReading(opened, contract, false),
    { ...contract, values: {}, file: file('B.pdf') },
    false,
  );
  expect([next.choices.currency, shown(next).files]).toEqual([undefined, ['B.pdf']]);
});

it('keeps the customer and the stored files of a saved invoice', () => {
  const stored = { id: 'upload-5', name: 'Osterby.pdf', size: 1, fileId: 5 };
  const saved = { ...first, choices: { ...first.choices, contactId: 8, attachments: [stored] } };
  const next = withReading(saved, found('Quill', 'live-3', {}), true);
  expect(shown(next)).toMatchObject({ companyId: 'live-2', po: '', files: ['Osterby.pdf', 'Quill.pdf'] });
  expect(next.choices.contactId).toBe(8);
});
