// Contracts come from outside, so every pattern in this folder must take linear time. Two repeats of white space
// never stand side by side, and a pattern that begins with a repeat is kept from starting again inside its own run.
import { centsOf, roundToCents } from '../../lib/formats/cents';

/** A regular expression in any case, whose `${…}` are other expressions. */
export const pattern = (source: TemplateStringsArray, ...parts: RegExp[]) =>
  new RegExp(String.raw(source, ...parts.map((part) => `(?:${part.source})`)), 'iu');

/** Every match in a text. */
export const matches = (text: string, wanted: RegExp) => text.matchAll(new RegExp(wanted, `${wanted.flags}g`));

/** Whole dollars, grouped in thousands or not. */
export const DOLLARS = /\d{1,3}(?:,\d{3})+|\d+/;
export const PERCENT = /\d{1,3}(?:\.\d+)?/;
/** What names the whole of a contract, and so no payment beside others. */
export const WHOLE = /\b(?:total|subtotal|(?:contract|agreement|purchase) (?:value|sum|price))\b/;
export const PERCENT_OF = pattern`(${PERCENT})\s*%\s+of\b`;
/** Without the word boundary, "50% onboarding" would be read as "on" and "boarding". */
export const TRIGGER_WORD = /\b(?:upon|on|at|after)\b/;
/** Words that say when a payment is due. */
export const DUE_WORD = pattern`${TRIGGER_WORD}|\b(?:within|before|prior to|once|when|due|net|one[ -]time)\b`;
/** Words that speak of what is owed. */
export const PRICE_WORD =
  /\b(?:fees?|rate|price|costs?|charge[sd]?|pay(?:s|able|ments?)?|paid|due|billed|invoiced?|instal?lments?|total|deposit|balance|remaining|milestones?|per(?:cent)?)\b/i;

const CHARGE =
  /interest|discount|\d{1,3}% off|mark-?ups?|surcharge|finance charge|late (?:payments?|fees?|charges?)|(?:paid|received|arrives?) late|overdue|unpaid|not paid|past[ -]due|(?:credit|debit) cards?|card (?:fees?|payments?)/;
const CONDITION =
  /penalt(?:y|ies)|damages|option(?:s|al)?|(?:up)?on request|extra|additional|rush|owne(?:d|rship)|refunds?|reimburs[a-z]+|change orders?|retainage|withh[eo]ld|h[eo]ld back|terminat(?:es?|ed|ion)|cancel(?:s|led|ed|lation)?/;
const LIMIT =
  /insur(?:ance|ed)|liab(?:le|ility|ilities)|deductibles?|limit(?:s|ed to|ation)?|cap(?:s|ped)?|minimum|maximum|not[ -]to[ -]exceed|unit prices?|(?:up to|at least|less than|exceed(?:s|ing)?|over|under) (?:USD? ?)?\$/;
const UNIT_PRICE = /\d ?(?:per |\/ ?|each )(?!(?:hour|hr|week|month|mo|quarter|year|annum|qualified lead)\b)[a-z]/i;
/** A sum or a percent beside these words is nothing that is owed for the work itself. */
const NO_FEE = pattern`\b(?:${CHARGE}|${CONDITION}|${LIMIT})(?![a-z])|${UNIT_PRICE}`;

/**
 * The point of "Inc." ends no sentence. A line break ends one, unless the next line goes on in lower case or this one
 * stops at a colon or a word like "of".
 */
const SENTENCE_END =
  /(?<=[.;!?])(?<!\b(?:Inc|Co|Corp|Ltd|No|Mrs?|Ms|Dr|approx|i\.e|e\.g)\.)\s+|(?<!(?::|\b(?:an?|at|by|of|the|to))[ \t\r]?)\n(?![ \t]*[a-z])/;
export const namesNoFee = (text: string) => NO_FEE.test(text);
export const feeSentences = (text: string) => text.split(SENTENCE_END).filter((sentence) => !namesNoFee(sentence));
/** The text without interest, insurance, penalties and the like, whose sums and percents are no fees. */
export const feeText = (text: string) => feeSentences(text).join('\n');

export const oneLine = (text: string) => text.replace(/\s+/g, ' ').trim();
/** Labels and due hints have at most 80 characters. */
export const shortened = (text: string) => text.slice(0, 80);

export function readMoney(text = ''): number {
  const amount = roundToCents(Number(text.replaceAll(',', '')));
  return Number.isFinite(amount) ? amount : 0;
}

/** Groups rows by their amount, so that a contract with many fees is not searched once for each. */
export function byCents<Row extends { amount: number }>(rows: Row[]): Map<number, Row[]> {
  const groups = new Map<number, Row[]>();
  for (const row of rows) {
    const group = groups.get(centsOf(row.amount));
    if (group) group.push(row);
    else groups.set(centsOf(row.amount), [row]);
  }
  return groups;
}

export const linesOf = (text: string) =>
  text
    .replaceAll('|', ' ')
    .split(/[\r\n]+/)
    .map(oneLine)
    .filter(Boolean);
