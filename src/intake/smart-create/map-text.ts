import { matchParty } from '../../lib/parties';
import type { PlatformData } from '../../state/data';
import {
  type DetectedValue,
  detected,
  extractAmount,
  extractDueDate,
  extractLineItems,
  extractQuantity,
  filledLinesOf,
  firstNumber,
  guessTitle,
  matchCompanyInText,
} from './extract';
import {
  blankDraft,
  type ConfidenceLevel,
  companyFields,
  type IntakeDraft,
  type IntakeKind,
  lineItemsTotal,
  type RatedField,
  supplierFields,
  workFields,
} from './intake-draft';

/** Fills a fresh draft from the text. */
type Reader = (draft: IntakeDraft, source: string, data: PlatformData) => void;

function fill(draft: IntakeDraft, rated: RatedField, level: ConfidenceLevel, fields: Partial<IntakeDraft>) {
  Object.assign(draft, fields);
  draft.confidence[rated] = level;
}

function take(draft: IntakeDraft, field: RatedField & keyof IntakeDraft, found?: DetectedValue<string | number>) {
  if (found) fill(draft, field, found.confidence, { [field]: found.value });
}

/** Takes the text's line items, and gives their total. */
function takeItems(draft: IntakeDraft, source: string) {
  const lineItems = extractLineItems(source);
  if (lineItems.length > 0) fill(draft, 'lineItems', 'medium', { lineItems });
  return lineItemsTotal(lineItems);
}

const INDUSTRIES = {
  'Promotional products': /promo|swag|merch/i,
  Retail: /retail/i,
  Manufacturing: /manufactur/i,
  Software: /software|saas/i,
};

const readCompany: Reader = (draft, source) => {
  const website = /(?:https?:\/\/|www\.)\S+/i.exec(source)?.[0];
  if (!website?.toLowerCase().includes('example.com')) take(draft, 'website', detected(website, 'high'));
  draft.phone = /(?<!\w)(?:\+?1[-.\s]?)?\(?\d{3}\)?[-.\s]?\d{3}[-.\s]?\d{4}\b/.exec(source)?.[0] ?? '';
  take(draft, 'industry', detected(Object.entries(INDUSTRIES).find(([, words]) => words.test(source))?.[0], 'medium'));
  const name =
    /(?:company|account|customer|supplier|vendor)\s*[:-]\s*([\p{L}\d .&'-]{2,60})/iu.exec(source)?.[1] ??
    filledLinesOf(source).find((line) => /^[\p{L}\d .&'-]{2,60}$/u.test(line)) ??
    guessTitle(source, '', 'company');
  fill(draft, 'company', 'medium', { newCompanyName: name.trim(), createNewCompany: true, description: draft.notes });
};

export const purchaseFor = (workName = '') => `Purchase for ${workName || 'order'}`;

const readPurchaseRequest: Reader = (draft, source, { companies, works }) => {
  const supplier = matchCompanyInText(companies, source, 'supplier');
  if (supplier) fill(draft, 'supplier', 'high', supplierFields(supplier));
  take(draft, 'amount', extractAmount(source));
  take(draft, 'dueDate', extractDueDate(source));
  const lower = source.toLowerCase();
  const work = works.find(({ name }) => lower.includes(name.toLowerCase().slice(0, 18))) ?? works[0];
  if (work) fill(draft, 'work', 'medium', workFields(work));
  const description =
    filledLinesOf(source)
      .find(({ length }) => length > 12)
      ?.slice(0, 120) ?? purchaseFor(work?.name);
  fill(draft, 'description', 'medium', { description, reason: 'Extracted from intake' });
  take(draft, 'amount', detected(takeItems(draft, source), 'medium'));
};

/** Reads sentences such as "Rate: $90." Gives a function that finds the value of the first label that is present. */
function labelledValues(source: string) {
  const values = new Map<string, string>();
  for (const sentence of source.split(/\.\s+/)) {
    const [, label, value = ''] = /^([a-z][a-z ]{0,40})\s*:\s*(.*)$/i.exec(sentence.trim().replace(/\.+$/, '')) ?? [];
    if (label) values.set(label.trim().toLowerCase(), value.trim());
  }
  return (...labels: string[]) => labels.map((label) => values.get(label)).find((value) => value !== undefined) ?? '';
}

const plain = (name: string) => name.trim().toLowerCase();

/** Takes the invoice's customer and work, and gives that work. */
function takeBilledWork(draft: IntakeDraft, source: string, { companies, works }: PlatformData) {
  const named = /\binvoice\s+for\s+([^.:\r\n]+)(?:\.|$)/i.exec(source)?.[1]?.trim();
  const company = named ? matchParty(companies, named).match : matchCompanyInText(companies, source, 'customer');
  if (company) fill(draft, 'company', 'high', companyFields(company));
  else if (named) fill(draft, 'company', 'low', { newCompanyName: named });
  const lower = source.toLowerCase();
  const work = works.find(
    ({ name, companyId }) =>
      (!company || companyId === company.id) && plain(name).length >= 4 && lower.includes(plain(name)),
  );
  if (!work) return undefined;
  fill(draft, 'work', 'high', workFields(work));
  if (!company) Object.assign(draft, { companyId: work.companyId, companyName: work.companyName });
  draft.confidence.company ??= 'medium';
  return work;
}

const readInvoice: Reader = (draft, source, data) => {
  const labelled = labelledValues(source);
  const work = takeBilledWork(draft, source, data);
  const anyDate = extractDueDate(source);
  const otherDate = anyDate?.value === labelled('invoice date') ? undefined : anyDate;
  const terms = detected(/\bnet\s*\d+\b/i.exec(source)?.[0], 'medium');
  take(draft, 'dueDate', detected(labelled('due date'), 'high') ?? otherDate ?? terms);
  draft.notes = labelled('note', 'notes', 'message') || draft.notes;

  const service = labelled('service', 'description');
  const quantity = firstNumber(labelled('quantity', 'qty'));
  const rate = firstNumber(labelled('rate', 'price', 'unit price'));
  const total = firstNumber(labelled('total'));
  if (service || quantity || rate) {
    const qty = quantity ?? 1;
    const unitPrice = rate ?? (total && total / qty);
    const lineItems = [{ description: service || 'Services', qty, unitPrice }];
    fill(draft, 'lineItems', 'high', { lineItems });
    take(draft, 'amount', detected(total ?? lineItemsTotal(lineItems), 'high'));
  } else {
    const ofItems = detected(takeItems(draft, source), 'medium');
    const ofWork = detected(work?.value, 'low');
    take(draft, 'amount', detected(total, 'high') ?? ofItems ?? extractAmount(source) ?? ofWork);
  }
  draft.title = service || guessTitle(source, draft.companyName, 'invoice');
};

const readQuote: Reader = (draft, source, { companies }) => {
  const customer = matchCompanyInText(companies, source, 'customer');
  const named = /(?:from|for|customer|client)\s+([\p{L}\d .&'-]{2,40})/iu.exec(source)?.[1];
  if (customer) fill(draft, 'company', 'high', companyFields(customer));
  else if (named) fill(draft, 'company', 'low', { newCompanyName: named.trim(), createNewCompany: true });
  take(draft, 'amount', extractAmount(source));
  take(draft, 'dueDate', extractDueDate(source));
  take(draft, 'quantity', extractQuantity(source));
  take(draft, 'amount', detected(takeItems(draft, source), draft.confidence.amount ?? 'medium'));
  fill(draft, 'title', 'medium', { title: guessTitle(source, draft.companyName || draft.newCompanyName, 'quote') });
};

const READERS = {
  quote: readQuote,
  invoice: readInvoice,
  'purchase-request': readPurchaseRequest,
  company: readCompany,
};

/** Reads a pasted text into a draft by rules, on this device. Every field that is filled gets a confidence. */
export function mapIntakeText(kind: IntakeKind, text: string, fileName: string | undefined, data: PlatformData) {
  const draft = { ...blankDraft(data), notes: text.trim(), fileName: fileName ?? '' };
  const source = [draft.notes, fileName && `(from file: ${fileName})`].filter(Boolean).join('\n');
  if (source) READERS[kind](draft, source, data);
  return draft;
}

/** Adds a sentence about a chosen file to the pasted text. Only the file's name is used; it is never read. */
export function withFileSentence(kind: IntakeKind, paste: string, fileName: string) {
  const name = fileName.replace(/\.[^.]+$/, '').replace(/[_-]+/g, ' ');
  const sentence = {
    quote: `Please quote ${name}. Need by Nov 15. Budget around $12,500 for 500 kits.`,
    invoice: `Invoice for ${name}. Amount $9,200 due Net 30.`,
    'purchase-request': `Need to buy ${name} from supplier. Estimated cost $5,160. Required by Oct 20.`,
    company: `New account: ${name}.`,
  }[kind];
  return `${paste.trim()}\n\n${sentence}`.trimStart();
}
