import { localIsoDate } from '../../lib/formats/dates';
import { parseLooseDisplayDate } from '../../lib/formats/loose-date';
import type { PlatformCompany } from '../../state/company';
import { type ConfidenceLevel, companiesAs, type IntakeKind, type IntakeLineItem } from './intake-draft';

export type DetectedValue<Value = string> = { value: Value; confidence: ConfidenceLevel };

export const detected = <Value>(
  value: Value,
  confidence: ConfidenceLevel,
): DetectedValue<NonNullable<Value>> | undefined => (value ? { value, confidence } : undefined);

export const filledLinesOf = (text: string) => text.split(/[\r\n]+/).flatMap((line) => line.trim() || []);
/** Reads the digits and the point of a text such as "1,200.50" or "2 pcs". */
const numberIn = (text = '') => Number(text.replace(/[^\d.]/g, '')) || undefined;
const pattern = (source: string) => new RegExp(source, 'i');

const PRICE = String.raw`([\d,]+(?:\.\d{1,2})?)`;
const DOLLARS = pattern(String.raw`\$\s*${PRICE}(k\b)?`);
const NAMED_AMOUNT = pattern(String.raw`(?:USD|amount|total|cost|price)[:\s]+${PRICE}(k\b)?`);

export function extractAmount(text: string) {
  const [, digits, inThousands] = DOLLARS.exec(text) ?? NAMED_AMOUNT.exec(text) ?? [];
  const amount = numberIn(digits);
  return detected(amount && inThousands ? amount * 1000 : amount, 'high');
}

export function extractQuantity(text: string) {
  const found = /\b(\d[\d,]*)\s*(kits?|units?|pcs|pieces|ea|each|qty)\b/i.exec(text);
  return detected(found ? `${found[1]} ${found[2]}` : undefined, 'high');
}

const DATES = [
  String.raw`(?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)[a-z]*\.?\s+\d{1,2}(?:,?\s*\d{4})?`,
  String.raw`\d{4}-\d{2}-\d{2}`,
  String.raw`\d{1,2}/\d{1,2}(?:/\d{2,4})?`,
];
const LABELLED_DATE = pattern(String.raw`\bdue\s*date\s*:\s*(${DATES.join('|')})`);
const ANY_DATE = DATES.map((date) => pattern(String.raw`\b${date}\b`));

/** Finds a due date and gives it as it is written. */
export const extractDueDate = (text: string) =>
  detected(LABELLED_DATE.exec(text)?.[1], 'high') ??
  detected(ANY_DATE.map((date) => date.exec(text)?.[0]).find(Boolean), 'medium');

/** "Tote bags x 500 @ $4.50" */
const ITEM_FIRST = pattern(String.raw`^(.+?)\s+[x×@]\s*([\d,]+)\s*[@—-]?\s*\$?\s*${PRICE}`);
/** "500 tote bags at 4.50" */
const QUANTITY_FIRST = pattern(String.raw`^([\d,]+)\s+(.+?)\s+(?:@|at|—|-)\s*\$?\s*${PRICE}`);

function lineItemOf(line: string): IntakeLineItem[] {
  const bare = line.replace(/^[-•*]\s*/, '');
  const [found, first = '', second = '', price] = ITEM_FIRST.exec(bare) ?? QUANTITY_FIRST.exec(bare) ?? [];
  if (!found) return [];
  const [qty, description] = /^\d/.test(bare) ? [first, second] : [second, first];
  return [{ description: description.trim(), qty: numberIn(qty), unitPrice: numberIn(price) }];
}

/** The lines that read as items. Without any, a quantity or an amount anywhere in the text makes one item. */
export function extractLineItems(text: string): IntakeLineItem[] {
  const lines = filledLinesOf(text);
  const items = lines.flatMap(lineItemOf);
  const [quantity, amount] = [extractQuantity(text), extractAmount(text)];
  if (items.length > 0 || !(quantity || amount)) return items;
  const description = lines.find((line) => line.length > 8 && !line.startsWith('http')) ?? 'Line item';
  return [{ description: description.slice(0, 80), qty: numberIn(quantity?.value) ?? 1, unitPrice: amount?.value }];
}

export const firstNumber = (text = '') => numberIn(/\d[\d,]*(?:\.\d+)?/.exec(text)?.[0]);

/** A date without a year lies in this year. Browsers would put "Nov 15" in 2001, and read "Net 30" as a date too. */
export function toIsoDate(given: string, today = new Date()): string | null {
  const text = given.trim();
  if (/^\d{4}-\d{2}-\d{2}$/.test(text)) return text;
  const [isNumeric, month, day, year = String(today.getFullYear())] =
    /^(\d{1,2})\/(\d{1,2})(?:\/(\d{4}|\d{2}))?$/.exec(text) ?? [];
  if (isNumeric) {
    const date = new Date(Number(year.padStart(4, '20')), Number(month) - 1, Number(day));
    return date.getMonth() === Number(month) - 1 ? localIsoDate(date) : null;
  }
  const date = parseLooseDisplayDate(text.replace(/^(\d{1,2})\s+([a-z]+)/i, '$2 $1'), today);
  return date && localIsoDate(date);
}

/** Only whole words count, or "Smart Parts" would name the company "Art". */
function inWords(text: string) {
  const words = text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
  return ` ${words.join(' ')} `;
}

/** The company that the text names first; of two at the same place, the one with the longer name. */
export function matchCompanyInText(companies: PlatformCompany[], text: string, role: 'customer' | 'supplier') {
  const words = inWords(text);
  return companiesAs(role, companies)
    .map((company) => ({ company, at: words.indexOf(inWords(company.name)) }))
    .filter(({ at }) => at >= 0)
    .sort((a, b) => a.at - b.at || b.company.name.length - a.company.name.length)[0]?.company;
}

export function guessTitle(text: string, company: string, kind: IntakeKind) {
  const line = filledLinesOf(text)
    .find(({ length }) => length > 8)
    ?.replace(/^re:\s*/i, '');
  if (line && line.length < 70 && !/^hi /i.test(line)) return line;
  return {
    quote: company ? `Quote for ${company}` : 'New quote',
    invoice: company ? `Invoice — ${company}` : 'New invoice',
    'purchase-request': 'Purchase request',
    company: company || 'New company',
  }[kind];
}
