import { expect, it } from 'vitest';
import type { PlatformCompany } from '../../state/company';
import { PLATFORM_SEED } from '../../state/sample/seed';
import { extractDueDate, extractLineItems, toIsoDate } from './extract';
import { type IntakeKind, initialIntakeDraft, mergeMappedDraft } from './intake-draft';
import { mapIntakeText } from './map-text';

const company = (name: string, type: string) => ({ id: name, name, type }) as PlatformCompany;
const data = {
  ...PLATFORM_SEED,
  companies: [company('Orvik', 'customer'), company('Orvik Labs', 'both'), company('Tern', 'supplier')],
};
const item = (description: string, qty: number, unitPrice: number) => ({ description, qty, unitPrice });

it.each<[IntakeKind, string, object]>([
  [
    'quote',
    'Orvik Labs needs 500 holiday kits by Nov 15, budget ~$12.5k',
    { companyId: 'Orvik Labs', amount: 12_500, dueDate: 'Nov 15', quantity: '' },
  ],
  [
    'quote',
    'Please quote tote bags. Budget $90 for 3 kits.',
    { newCompanyName: '3 kits.', amount: 270, confidence: { company: 'low', amount: 'high' } },
  ],
  ['quote', 'Hi team, see below\nPins x 3 @ 0.10', { title: 'New quote', amount: 0.3 }],
  [
    'invoice',
    'Invoice for Orvik. Service: Design. Quantity: 4. Total: $100.',
    { companyId: 'Orvik', title: 'Design', lineItems: [item('Design', 4, 25)], dueDate: '' },
  ],
  [
    'invoice',
    'Invoice for Nobody. Invoice date: Oct 1. Note: Thanks.',
    { newCompanyName: 'Nobody', createNewCompany: false, dueDate: '', notes: 'Thanks' },
  ],
  ['invoice', 'Invoice for The Orvik, Inc.', { companyId: 'Orvik' }],
  ['invoice', 'Invoice the Orviks', { companyId: '' }],
  ['invoice', 'Bill Orvik for the spring swag, $9,200, Net 45', { amount: 9200, dueDate: 'Net 45' }],
  ['purchase-request', '500 totes at 4.50 from Tern', { supplierId: 'Tern', amount: 2250, workId: data.works[0]?.id }],
  [
    'company',
    'Company: Müller & Co\nRetail, (415) 555-0134 www.example.com',
    { newCompanyName: 'Müller & Co', industry: 'Retail', phone: '(415) 555-0134', website: '' },
  ],
])('reads a %s from "%s"', (kind, text, draft) => {
  expect(mapIntakeText(kind, text, undefined, data)).toMatchObject(draft);
});

it.each([
  ['- Tote bags x 1,500 @ $4.50 each', item('Tote bags', 1500, 4.5)],
  ['• 500 tote bags at 4.50', item('tote bags', 500, 4.5)],
  ['total: 1,200.50', item('total: 1,200.50', 1, 1200.5)],
])('reads the item of "%s"', (line, found) => expect(extractLineItems(line)).toEqual([found]));

it('prefers a labelled due date', () => {
  expect(extractDueDate('Sent Oct 3. Due date: 12/01')).toEqual({ value: '12/01', confidence: 'high' });
});

it.each([
  ['Nov 15', '2030-11-15'],
  ['15 November 2031', '2031-11-15'],
  ['12/01/31', '2031-12-01'],
  ['2/30', null],
  ['Net 30', null],
])('turns "%s" into the date %s', (text, date) => expect(toIsoDate(text, new Date(2030, 5, 1))).toBe(date));

it('keeps the chosen records and lines that a text does not mention', () => {
  const current = { ...initialIntakeDraft(data), title: 'Old', lineItems: [item('Pins', 2, 3)] };
  const merged = mergeMappedDraft(current, mapIntakeText('quote', 'Something new', undefined, data));
  expect(merged).toMatchObject({ companyId: 'Orvik', title: 'Something new', lineItems: current.lineItems });
});
