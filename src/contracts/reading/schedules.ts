import { roundToCents } from '../../lib/formats/cents';
import { capitalised } from '../../lib/formats/names';
import { isAboveZero, sumToCents } from '../../work/plan/payment-plan';
import {
  type ContractDraft,
  DEFAULT_TERMS,
  type ProposedInvoice,
  type ProposedLine,
  proposalId,
  withRicherProposals,
} from '../contract-draft';
import { extractFeeTable, letteredRows, proposalsFromFeeRows } from './fee-table';
import { linesOf, matches, oneLine, pattern, readMoney, TRIGGER_WORD, withoutCharges } from './text';

const NUMBER = /\d[\d,]*(?:\.\d{1,2})?/;
const TOTAL = pattern`(?:total|contract value|agreement value|fee|amount)\s*(?:[:$]\s*)?(?:\$\s*)?(${NUMBER})`;
const FIRST_DOLLARS = pattern`\$\s*(${NUMBER})`;
const PRICE = pattern` ?\$? ?(?<price>${NUMBER})`;
// The quantity is taken whole, or "Design @ 150" would be 15 at a price of 0.
const DESCRIPTION_FIRST = pattern`^(?:[-•*] ?)?(?<description>.+?) [x×@] ?(?<qty>[\d,]+)(?![\d,]) ?[@—-]?${PRICE}`;
const QUANTITY_FIRST = pattern`^(?:[-•*] ?)?(?<qty>[\d,]+) (?<description>.+?) (?:@|at|—|-)${PRICE}`;
const SHARE = pattern`(?<!\d\.?)(\d{1,3})\s*%\s*(?:${TRIGGER_WORD}\s*)?([a-z][a-z\d \t/-]{2,40})`;
/** "2% a month" and "8% sales tax" are rates. "50% after a month" is not. */
const RATE =
  /%\s*(?:(?:an?|each|every) (?:month|year)|monthly|yearly|annually|(?:sales )?tax|vat)\b|\bper (?:day|week|month|year|annum|\d+ days)\b/;
const LABEL_AND_AMOUNT = pattern`(?<![^\r\n])[ \t]*(?:[-•*][ \t]*)?([a-z][a-z\d \t/&,'()-]{2,80}?)\s*[:–—-]\s*\$\s*(${NUMBER})`;
const NO_FEE_LABEL = /^(?:total|contract value|agreement value|subtotal|tax|amount|balance|fee)$/i;
const REMAINDER = 'Remainder';

type Share = { label: string; percent: number };

const lineItems = (text: string) =>
  text.split(/[\r\n]+/).flatMap((raw): ProposedLine[] => {
    const line = oneLine(raw);
    const found = (DESCRIPTION_FIRST.exec(line) ?? QUANTITY_FIRST.exec(line))?.groups;
    if (!found?.description) return [];
    return [{ description: found.description, qty: readMoney(found.qty) || 1, unitPrice: readMoney(found.price) }];
  });

function percentSchedule(text: string): Share[] {
  const shares = [...matches(withoutCharges(text).toLowerCase(), SHARE)]
    .filter(([share]) => !RATE.test(share))
    .map(([, digits, words = '']) => ({ label: oneLine(words), percent: Number(digits) }))
    .filter(({ percent }) => percent > 0 && percent <= 100)
    .filter(({ label, percent }) => percent < 100 || !/tax|discount|complete|of total/.test(label))
    .map(({ label, percent }) => ({ label: capitalised(label), percent }));
  const sum = sumToCents(shares.map(({ percent }) => percent));
  const isShort = sum > 0 && sum < (shares.length === 1 ? 100 : 90);
  if (isShort) return [...shares, { label: REMAINDER, percent: 100 - sum }];
  return shares.length >= 2 && sum <= 110 ? shares : [];
}

export const installment = (label: string, amount: number, terms: string): ProposedInvoice => ({
  id: proposalId(),
  label,
  amount,
  terms,
  dueHint: label,
  lines: [{ description: `${label} — contract installment`, qty: 1, unitPrice: amount }],
});

/** The last instalment takes what the others leave, so that no cent is lost. */
function percentInstallments(base: number, shares: Share[], terms: string): ProposedInvoice[] {
  const amounts = shares.slice(0, -1).map(({ percent }) => roundToCents((base * percent) / 100));
  const rest = roundToCents(base - sumToCents(amounts));
  return shares.map(({ label, percent }, at) => ({
    ...installment(label, amounts[at] ?? rest, terms),
    label: `${label} (${percent}%)`,
  }));
}

const labelledInstallments = (text: string, terms: string) =>
  [...matches(text, LABEL_AND_AMOUNT)]
    .map(([, words = '', money]) => installment(capitalised(oneLine(words)), readMoney(money), terms))
    .filter(({ label, amount }) => amount > 0 && !NO_FEE_LABEL.test(label))
    .map((row, position) => ({ ...row, id: proposalId(position) }));

function candidatesFor({ docKind, ...draft }: ContractDraft, text: string): ProposedInvoice[] {
  const terms = draft.terms || DEFAULT_TERMS;
  const lettered = letteredRows(linesOf(text));
  if (lettered.length >= 2) return proposalsFromFeeRows(lettered, terms);

  const items = lineItems(text);
  const itemsSum = sumToCents(items.map(({ qty, unitPrice }) => qty * unitPrice));
  const base = readMoney((TOTAL.exec(text) ?? FIRST_DOLLARS.exec(text))?.[1]) || itemsSum;
  const shares = percentSchedule(text);
  const installments = percentInstallments(base, shares, terms);
  const isSplit = installments.length >= 2 && isAboveZero(installments.at(-1)?.amount);
  const table = extractFeeTable(text);
  if (table.length >= 2 && (!isSplit || shares.some(({ label }) => label === REMAINDER))) {
    return proposalsFromFeeRows(table, terms);
  }
  if (isSplit) return installments;

  const labelled = labelledInstallments(text, terms);
  if (labelled.length >= 2) return labelled;

  const isPriced = base > 0 || items.length > 0;
  if (!isPriced && docKind !== 'sow' && docKind !== 'contract') return [];
  const [invoice, placeholder, services] =
    docKind === 'sow'
      ? ['SOW invoice', 'SOW draft invoice', 'SOW services']
      : ['Contract invoice', 'Contract draft invoice', 'Contract services'];
  const lines = items.length > 0 ? items : [{ description: services, qty: 1, unitPrice: base }];
  const label = isPriced ? invoice : placeholder;
  return [{ id: proposalId(), label, amount: itemsSum || base, terms, dueHint: terms, lines }];
}

/** Builds the richest schedule that the text holds, and takes it if it is richer than the draft's. */
export const preferRicherMilestoneSchedule = (draft: ContractDraft, text: string) =>
  text.trim() ? withRicherProposals(draft, candidatesFor(draft, text)) : draft;
