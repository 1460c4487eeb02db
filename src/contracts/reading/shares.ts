import { capitalised } from '../../lib/formats/names';
import { isAboveZero, sumToCents } from '../../work/plan/payment-plan';
import {
  DUE_WORD,
  feeSentences,
  matches,
  oneLine,
  PERCENT,
  PRICE_WORD,
  pattern,
  shortened,
  TRIGGER_WORD,
} from './text';

/** A percent of a fee, with the contract's words on when it is due. */
export type Share = { label: string; percent: number; when: string };

const NEXT_SHARE = pattern`[ \t](?:and[ \t]+)?${PERCENT}\s*%`;
const SHARE = pattern`(?<![\d.,])(${PERCENT})\s*%\)?\s*([a-z](?:(?!${NEXT_SHARE})[a-z\d \t/-]){1,60})`;
/** "2% a month" and "8% sales tax" are rates. "50% after a month" is not. */
const RATE =
  /%\s*(?:(?:an?|each|every) (?:month|year)|monthly|yearly|annually|(?:sales )?tax|vat)\b|\bper (?:day|week|month|year|annum|\d+ days)\b/i;
const DUE = pattern`^.*?(${TRIGGER_WORD} +)`;
const AFTERTHOUGHT = /^of\b.*| (?:and|for|already|of this|of the)\b.*/i;

function shareOf(percent: string, words: string): Share {
  const [lead = '', trigger = ''] = DUE.exec(words) ?? [];
  const label = shortened(words.slice(lead.length).replace(AFTERTHOUGHT, '')) || 'payment';
  return { label: capitalised(label), percent: Number(percent), when: trigger + label };
}

/** "Work is done 60% on site and 40% remote" splits no fee: nothing before its first percent speaks of one. */
function splitsFee(sentence: string) {
  const lead = sentence.slice(0, sentence.indexOf('%'));
  return !/[a-z]{3}/i.test(lead) || lead.includes('$') || PRICE_WORD.test(lead);
}

export function makeWhole(percents: number[]) {
  const sum = sumToCents(percents);
  return percents.length >= 2 && sum >= 99 && sum <= 101 && percents.every(isAboveZero);
}

/** Reads "50% upon signing and 50% on delivery". Percents that make no whole are no shares of a fee. */
export function sharesOf(text: string): Share[] {
  const shares = [...matches(feeSentences(text).filter(splitsFee).join('\n'), SHARE)]
    .filter(([share]) => !RATE.test(share))
    .map(([, percent = '', words = '']) => shareOf(percent, oneLine(words)));
  return makeWhole(shares.map(({ percent }) => percent)) && shares.some(({ when }) => DUE_WORD.test(when))
    ? shares
    : [];
}
