import { expect, it } from 'vitest';
import type { Choices } from './invoice-form';
import { initialChoices } from './invoice-form';
import { blankLine, lineFromApi } from './lines/invoice-lines';
import { type EditorState, type Found, type Payment, withReading } from './readings';

const file = (name: string) => new File(['x'], name);
const opened: EditorState = { choices: initialChoices({ seed: { companyId: 'live-1' } }), lines: [blankLine()] };
const found = (name: string | undefined, companyId: string | undefined, values: Partial<Choices>): Found => ({
  name,
  companyId,
  values,
  file: file(`${name}.pdf`),
  lines: [lineFromApi({ description: name })],
});
const shown = ({ choices, lines }: EditorState) => ({
  companyId: choices.companyId,
  po: choices.poNumber,
  notes: choices.notes,
  terms: choices.terms,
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
    companyId: 'live-3',
    po: '',
    notes: 'Ring once',
    terms: undefined,
    files: ['Quill.pdf'],
    lines: [''],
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

const payment: Payment = {
  id: 'a',
  label: 'Deposit',
  amount: 5,
  terms: 'Net 60',
  dueHint: '',
  lines: [],
  isTicked: true,
};

it('keeps the payments, the terms and the file of a contract when a mail of the same client is read', () => {
  const plan = { name: 'Contract.pdf', text: '', payments: [payment], openId: 'a' };
  const contract = { ...found('Corvane Brewing, LLC', 'live-2', { terms: 'Net 60' }), plan };
  const mail = { name: 'Corvane Brewing', values: { notes: 'Hello' } };
  const both = withReading(withReading(opened, contract, false), mail, false);
  expect(shown(both)).toMatchObject({ terms: 'Net 60', notes: 'Hello', lines: ['Corvane Brewing, LLC'] });
  expect([both.reading?.plan, shown(both).files]).toEqual([plan, ['Corvane Brewing, LLC.pdf']]);
  const order = withReading(both, found('Corvane Brewing', 'live-2', {}), false);
  expect(order.reading?.plan).toEqual({ ...plan, openId: undefined });
});

it('takes out the items of another customer also where they were corrected, but not those that were added', () => {
  const corrected = first.lines.map((line) => ({ ...line, unitPrice: 7 }));
  const next = (state: EditorState) => shown(withReading(state, { name: 'Quill', values: {} }, false)).lines;
  expect(next({ ...first, lines: corrected })).toEqual(['']);
  expect(next({ ...first, lines: [...corrected, lineFromApi({ description: 'Mine' })] })).toEqual(['Mine']);
  const second = withReading({ ...first, lines: corrected }, found('Osterby', 'live-2', {}), false);
  expect(next(second)).toEqual(['']);
});

it('puts back customer, project and contact together, whatever was chosen for the customer of the documents', () => {
  const own = { companyId: 'live-1', workId: 'live-5', contactId: 3, contactEmail: 'kim@ruel.example' };
  const contract = { id: 'linked-4', name: 'Contract.pdf', size: 1, linkedFileId: 4 };
  const theirs = { workId: 'live-9', contactId: 8, contactEmail: 'jo@osterby.example', attachments: [contract] };
  const one = withReading({ ...opened, choices: { ...opened.choices, ...own } }, found('Osterby', 'live-2', {}), false);
  const chosen = { ...one, choices: { ...one.choices, ...theirs } };
  const two = withReading(chosen, found('Osterby', 'live-2', { contactEmail: 'ap@osterby.example' }), false);
  const mail = { name: 'Ruel', companyId: 'live-1', values: {} };
  expect(withReading(two, mail, false).choices).toMatchObject({ ...own, attachments: [] });

  const byHand = { companyId: 'live-3', workId: '', contactId: undefined, contactEmail: undefined };
  const corrected = { ...one, choices: { ...one.choices, ...byHand } };
  expect(withReading(corrected, { name: 'Quill', values: {} }, false).choices).toMatchObject(byHand);
});

it('keeps the customer and the stored files of a saved invoice', () => {
  const stored = { id: 'upload-5', name: 'Osterby.pdf', size: 1, fileId: 5 };
  const saved = { ...first, choices: { ...first.choices, contactId: 8, attachments: [stored] } };
  const next = withReading(saved, found('Quill', 'live-3', {}), true);
  expect(shown(next)).toMatchObject({ companyId: 'live-2', po: '', files: ['Osterby.pdf', 'Quill.pdf'] });
  expect(next.choices.contactId).toBe(8);
});
