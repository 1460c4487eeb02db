import { forecastDateFromDueHint } from '../../work/plan/forecast';
import { isAboveZero } from '../../work/plan/payment-plan';
import { type FeeRow, hasPercentOfPhrase, type ProposedInvoice, proposalId } from '../contract-draft';
import { additionalFromWords } from '../fee-timing';
import {
  DOLLARS,
  DUE_WORD,
  feeText,
  linesOf,
  namesNoFee,
  oneLine,
  PERCENT,
  PERCENT_OF,
  PRICE_WORD,
  pattern,
  readMoney,
  shortened,
  WHOLE,
} from './text';

const DOLLAR_AMOUNT = pattern`\$ ?(${DOLLARS}(?:\.\d{1,2})?)`;
const EACH =
  /(?:per |an? |each |every |\/ ?)(?:hour|hr|week|month|mo|quarter|year|annum)\b|(?:hour|week|month|quarter|year|annual)ly\b/;
const OTHER_CURRENCY = /(?!\$)\p{Sc}/u;
/** "4,000.00", "85.00 per hour". "01.03.2026" is no amount, and "4,000.00 €" is none in dollars. */
const AMOUNT = pattern`(${DOLLARS}\.\d\d)(?!\.?\d| ?${OTHER_CURRENCY})(?: per (month|hour|year|week))?`;
/** "$4,000.00", "USD 85.00 per hour". */
const SIGNED = pattern`(?:\bUSD ?\$? ?|\$ ?)${AMOUNT}`;
/** "4,000.00", "85.00/hour". "Section 2.01" names no price, and "€4,000.00" none in dollars. */
const UNSIGNED = pattern`(?<!\d,?|${OTHER_CURRENCY} ?)(?=[\d,]{3}|\d+\.\d\d ?(?:USD|${EACH}))${AMOUNT}`;
const SECTION_HEAD = /^[A-Z]\. /;
const WHEN_LINE = pattern`^(?:${DUE_WORD}|(?:in|the|1st|first|a qualified)\b)`;
/** "Client lends a laptop worth $1,400" names no price. */
const SAYS_PRICE = pattern`^(?:USD ?)?\$|${PRICE_WORD}`;
const LEADING_PERCENT = pattern`^(${PERCENT}) ?%\w`;

/** The first amount in a line, and its unit. */
function moneyIn(line = '') {
  const found = [SIGNED.exec(line), UNSIGNED.exec(line)].filter((money) => money !== null);
  return found.sort((one, other) => one.index - other.index)[0];
}
const isMoneyOnly = (line = '') => moneyIn(line)?.[0] === line;
const isWhenLine = (line = '') => WHEN_LINE.test(line);
/** "$0.67/mile" and "$15,000 USD" say nothing about when a payment is due. */
const saysWhen = (text: string) =>
  [DUE_WORD, WHEN_LINE].some((words) => words.test(text)) ||
  Boolean(additionalFromWords(text) ?? forecastDateFromDueHint(text));
const NO_ROW = pattern`increases to|^page |^item .*amount|${WHOLE}`;
const isNoise = (line = '') => namesNoFee(line) || NO_ROW.test(line);
const withoutDashes = (text: string) => text.replace(/^[ ,:–—-]+|(?<![ ,:–—-])[ ,:–—-]+$/g, '');

/** "The Client shall pay $500.00" and "a retainer of $500.00" are parts of a sentence, and no rows of a table. */
const SENTENCE =
  /\b(?:will|shall|must|agrees|pays)\b|(?:\b(?:of|at|is|are|pay|for|from|to|by|than|the|an?|and|or)|\()$/i;

function feeLabel(text = ''): string | undefined {
  const label = withoutDashes(oneLine(text));
  const isSum = /^(?:amount|fee|usd)$|\b(?:total|subtotal|balance)\b/i.test(label);
  return label.length >= 3 && /^[a-z]/i.test(label) && !isSum && !SENTENCE.test(label) ? shortened(label) : undefined;
}

function sectionRow([head = '', ...body]: string[]): FeeRow[] {
  const label = namesNoFee(head) ? undefined : (feeLabel(head.replace(SECTION_HEAD, '')) ?? feeLabel(head));
  let amount = 0;
  let unit = '';
  let percent: number | undefined;
  for (const line of body.map(feeText)) {
    const money = amount > 0 || !SAYS_PRICE.test(line) ? null : DOLLAR_AMOUNT.exec(line);
    if (money) {
      amount = readMoney(money[1]);
      unit = /\bper (month|hour|year|week|qualified lead)\b/i.exec(line)?.[1]?.toLowerCase() ?? unit;
    }
    const share = LEADING_PERCENT.exec(line) ?? PERCENT_OF.exec(line);
    if (share) percent ??= Number(share[1]);
  }
  if (!label || (amount <= 0 && percent === undefined)) return [];
  const trigger = body.find((line) => isWhenLine(line) || /completes|becomes|renews|signing|demo/i.test(line));
  return [{ label, amount, unit, when: shortened(trigger ?? label), ...(percent !== undefined && { percent }) }];
}

/** Reads fees that stand in sections headed "A.", "B." and so on. */
function letteredRows(lines: string[]): FeeRow[] {
  const heads = lines.flatMap((line, at) => (SECTION_HEAD.test(line) ? [at] : []));
  if (heads.length < 2) return [];
  return heads.flatMap((at, index) => sectionRow(lines.slice(at, heads[index + 1] ?? at + 12)));
}

function feeRow(labelText: string | undefined, money: RegExpExecArray | undefined, when: string): FeeRow | undefined {
  const label = feeLabel(labelText);
  const amount = readMoney(money?.[1]);
  if (label && amount > 0) return { label, amount, unit: money?.[2]?.toLowerCase() ?? '', when: shortened(when) };
}

/** Reads fees whose label, amount and trigger stand on one line or on lines below each other. */
function scannedRows(lines: string[]): FeeRow[] {
  const rows: FeeRow[] = [];
  for (let at = 0; at < lines.length; at++) {
    const [before, line = '', next] = [lines[at - 1], lines[at], lines[at + 1]];
    const money = isNoise(line) ? undefined : moneyIn(line);
    if (!money) continue;
    const isStacked = isMoneyOnly(line);
    if (isStacked && (isNoise(before) || isMoneyOnly(before) || !isWhenLine(next))) continue;
    const rest = withoutDashes(line.slice(money.index + money[0].length));
    const whenBeside = saysWhen(rest) ? rest : money[2] && `per ${money[2]}`;
    const whenBelow = !rest && isWhenLine(next) ? next : undefined;
    const when = whenBelow ?? whenBeside;
    const row = when && feeRow(isStacked ? before : line.slice(0, money.index), money, when);
    if (!row) continue;
    rows.push(row);
    if (whenBelow) at++;
  }
  return rows;
}

/** Reads a table that came out column by column: all labels, then all amounts, then all triggers. */
function columnRows(lines: string[]): FeeRow[] {
  const rows: FeeRow[] = [];
  for (let at = 0; at < lines.length; ) {
    let count = 0;
    while (isMoneyOnly(lines[at + count])) count++;
    const triggers = lines.slice(at + count, at + 2 * count);
    const isTable = count >= 2 && at >= count && triggers.length === count && triggers.every(isWhenLine);
    for (const [index, trigger] of isTable ? triggers.entries() : []) {
      const label = lines[at - count + index];
      const row = !isNoise(label) && feeRow(label, moneyIn(lines[at + index]), trigger);
      if (row) rows.push(row);
    }
    at += isTable ? 2 * count : Math.max(count, 1);
  }
  return rows;
}

export function extractFeeTable(text: string): FeeRow[] {
  const lines = linesOf(text);
  const lettered = letteredRows(lines);
  if (lettered.length >= 2) return lettered;
  const scanned = scannedRows(lines);
  return scanned.length >= 2 ? scanned : columnRows(lines);
}

export const proposalsFromFeeRows = (rows: FeeRow[], terms: string) =>
  rows.map(({ unit, when, percent, ...row }, position): ProposedInvoice => {
    const hasPercent = isAboveZero(percent);
    let label = row.label;
    if (unit && !label.toLowerCase().includes(`per ${unit}`)) label += ` (per ${unit})`;
    if (hasPercent && !/\d\s*%/.test(label)) label += ` (${percent}%)`;
    let hint = when || label;
    if (hasPercent && !hasPercentOfPhrase(hint)) hint = `${percent}% of fees — ${hint}`;
    const amount = isAboveZero(row.amount) ? row.amount : 0;
    return {
      id: proposalId(position),
      label: shortened(label),
      amount,
      terms,
      dueHint: shortened(hint),
      lines: [{ description: `${label} — ${hint}`.slice(0, 200), qty: 1, unitPrice: amount }],
      ...(hasPercent && { percent }),
    };
  });
