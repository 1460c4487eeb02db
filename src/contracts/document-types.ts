/*
 * Lists the document types and works out, from a file name and its text, which type a document has
 * and whom it may concern. The ids in the list give both the `DocumentType` union and the run-time
 * check of unknown values. `guessDocumentType` adds up phrase scores, while
 * `partyNameFromFileName` strips a file name down to words that can serve as the search name for
 * `closestByName`. The functions share constant tables and keep no state between calls.
 */
import { beginAlike, matchParty } from '../lib/parties';

/**
 * `as const` keeps each id a literal; without it `DocumentType` would widen to `string`.
 */
export const DOCUMENT_TYPES = [
  { id: 'ar_contract', label: 'AR contract', hint: 'Customer agreement or MSA' },
  { id: 'ap_contract', label: 'AP contract', hint: 'Supplier or vendor agreement' },
  { id: 'bill', label: 'Bill / vendor invoice', hint: 'Invoice you need to pay' },
  { id: 'receipt', label: 'Receipt / expense', hint: 'Purchase receipt or expense support' },
  { id: 'other', label: 'Other', hint: 'Anything else' },
] as const;

export type DocumentType = (typeof DOCUMENT_TYPES)[number]['id'];

const CLASSIFY_TYPES = DOCUMENT_TYPES.map(({ id }) => id);

/** Parses an untrusted value as a document type. Unknown values become "other". */
export const documentTypeOf = (id: unknown): DocumentType => CLASSIFY_TYPES.find((known) => known === id) ?? 'other';

export const documentTypeLabel = (id: string) => DOCUMENT_TYPES.find((type) => type.id === id)?.label ?? 'Other';

/** Phrases that indicate a document type. On a tie, the earlier type wins. */
const DOCUMENT_TYPE_RULES: { type: DocumentType; score: number; phrases: string[] }[] = [
  {
    type: 'bill',
    score: 22,
    phrases: [
      'tax invoice',
      'vendor invoice',
      'supplier invoice',
      'amount due',
      'please remit',
      'remittance advice',
      'accounts payable',
      'make payment to',
      'wire transfer to',
      'ach to',
    ],
  },
  {
    type: 'bill',
    score: 14,
    phrases: ['invoice #', 'invoice number', 'invoice date', 'bill from', 'balance due'],
  },
  {
    type: 'receipt',
    score: 20,
    phrases: [
      'payment receipt',
      'paid in full',
      'payment confirmation',
      'thank you for your payment',
      'expense report',
      'expense reimbursement',
      'mileage reimbursement',
      'reimbursement request',
    ],
  },
  { type: 'receipt', score: 12, phrases: ['receipt', 'expense', 'reimburs', 'mileage'] },
  {
    type: 'ap_contract',
    score: 22,
    phrases: [
      'vendor agreement',
      'supplier agreement',
      'vendor contract',
      'supplier contract',
      'vendor msa',
      'supplier msa',
      'ap contract',
      'independent contractor agreement',
      'services from the vendor',
      'services from the supplier',
    ],
  },
  {
    type: 'ar_contract',
    score: 22,
    phrases: [
      'statement of work',
      'master services agreement',
      'master service agreement',
      'customer agreement',
      'client agreement',
      'customer contract',
      'client contract',
      'ar contract',
      'services agreement with',
    ],
  },
  { type: 'ar_contract', score: 14, phrases: [' msa ', ' sow ', ' nda ', 'non-disclosure', 'non disclosure'] },
  { type: 'ar_contract', score: 4, phrases: ['agreement', 'contract'] },
];
/**
 * "contract" alone scores 4 and stays "other"; "receipt" alone scores 12 and is enough.
 */
const ENOUGH = 8;

/** Guesses a document's type from its file name and, where it is known, its text. */
export function guessDocumentType(name: string, text = ''): DocumentType {
  // The outer spaces let a phrase such as " msa " match at either end: "MSA_2031.pdf" becomes "
  // msa 2031.pdf". Hyphens in the name turn into spaces, so "non disclosure" is needed beside
  // "non-disclosure".
  const searched = ` ${name.replace(/[_-]+/g, ' ')} ${text} `.toLowerCase();
  const totals = new Map<DocumentType, number>();
  for (const { type, score, phrases } of DOCUMENT_TYPE_RULES) {
    // A rule counts once, however many of its phrases occur, but rules of one type add up: "vendor
    // agreement" gives ap_contract 22 and ar_contract 4, and "expense report" gives receipt 20 +
    // 12.
    if (phrases.some((phrase) => searched.includes(phrase))) totals.set(type, (totals.get(type) ?? 0) + score);
  }
  // The Map keeps the order of the rules, and the strict comparison lets the earlier type keep a
  // tie. The starting pair covers a document without a match.
  const [type, total] = [...totals].reduce((best, next) => (next[1] > best[1] ? next : best), ['other', 0]);
  return total < ENOUGH ? 'other' : type;
}

const NO_NAME =
  /\b(msa|nda|sow|contract|agreement|invoice|quote|proposal|receipt|po|purchase|order|bill|expense|scan|signed|final|draft|v\d+|\d{1,4})\b/gi;

/** The client or vendor that a file seems to be named after. */
export function partyNameFromFileName(fileName: string): string | undefined {
  // Underscores count as word characters, so they must become spaces before `NO_NAME` can find its
  // word boundaries: "Quay_Bakery_MSA_v2.pdf" ends as "Quay Bakery".
  const words = fileName
    .replace(/\.[^.]+$/, '')
    .replace(/[_-]+/g, ' ')
    .replace(NO_NAME, ' ')
    .split(/\s+/)
    .filter(Boolean);
  return words.join(' ').length < 2 ? undefined : words.slice(0, 4).join(' ');
}

const MOST_MATCHES = 5;

/** The records whose names come closest, the best first. */
export function closestByName<Row extends { name: string }>(rows: readonly Row[], name: string | undefined): Row[] {
  // An empty name would be contained in each record's name and score 80 everywhere.
  if (!name) return [];
  const wanted = name.toLowerCase();
  const words = wanted.split(/\s+/).filter((word) => word.length > 2);
  const scoreOf = (row: Row) => {
    const own = row.name.toLowerCase();
    if (own === wanted) return 100;
    // The record that is proposed for a document must be among these, however it is written.
    if (matchParty([row], name).match) return 90;
    // The check of `own` keeps a record with an empty name from matching, since any text includes
    // "".
    if (own.includes(wanted) || (own && wanted.includes(own))) return 80;
    if (beginAlike(row.name, name)) return 60;
    return words.some((word) => own.includes(word)) ? 40 : 0;
  };
  // The sort is stable, so equal scores keep the order of `rows`; the cut comes after it.
  return rows
    .map((row) => ({ row, score: scoreOf(row) }))
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score)
    .slice(0, MOST_MATCHES)
    .map(({ row }) => row);
}
