// Sums up a document by a few plain rules, where the real API asks a language model.

import type { DocumentSummary } from '../../src/negotiation/review-records.ts';
import type { Business } from '../data/business.ts';
import { kept } from '../data/kept.ts';
import { contractFacts } from '../files/contract-facts.ts';
import { readText } from '../files/pages.ts';
import { type KeptFile, latestOf } from '../files/store.ts';

/** Each document's summary with the id of the version that it was made from, by the document's version group. */
const summariesOf = kept((_: Business) => new Map<number, { fileId: number; summary: DocumentSummary }>());

function summarise(text: string, ourName: string): DocumentSummary {
  const facts = contractFacts(text, ourName);
  // A line that goes on in lower case was only broken to fit the page.
  const sentences = text
    .replace(/\n(?=[a-z])/g, ' ')
    .split(/\n|(?<=[a-z]\.) /)
    .map((sentence) => sentence.trim())
    .filter((sentence) => sentence.endsWith('.') && sentence.length < 300);
  const about = (subject: RegExp) => sentences.find((sentence) => subject.test(sentence));
  const title = [facts.heading.slice(0, 120), facts.party].filter(Boolean).join(', with ');
  return {
    present: true,
    narrative: title && `${title}. ${facts.description ?? sentences[0] ?? ''}`.trim(),
    points: {
      our_party: text.includes(ourName) ? ourName : undefined,
      counterparty: facts.party,
      effective_date: facts.start,
      end_date: facts.end,
      term: about(/\bterm of\b|\bruns (for|until)\b|\bend \w+ (months|years) after\b/i),
      renewal: about(/\brenew/i),
      termination: about(/\bterminat|\bend this agreement\b/i),
      payment_terms: facts.terms,
      fees: facts.total ? `$${facts.total.toLocaleString('en-US')} in all` : about(/\bfees\b/i),
      governing_law: about(/\bgoverned by\b|\blaws? of\b/i),
      obligations: sentences.filter((sentence) => /^Each party\b|\b(shall|must)\b/.test(sentence)).slice(0, 6),
    },
  };
}

export function summaryOf(business: Business, file: KeptFile): DocumentSummary {
  const made = summariesOf(business).get(file.version_group_id);
  return made ? { ...made.summary, stale: made.fileId !== latestOf(business, file).id } : { present: false };
}

export async function makeSummary(business: Business, file: KeptFile, ourName: string) {
  const { id, bytes } = latestOf(business, file);
  const summary = summarise(await readText(bytes), ourName);
  summariesOf(business).set(file.version_group_id, { fileId: id, summary });
  return summaryOf(business, file);
}

/** A document under review gets its first summary without anybody asking for it. */
export async function firstSummary(business: Business, file: KeptFile, ourName: string) {
  const summary = summaryOf(business, file);
  return summary.present ? summary : makeSummary(business, file, ourName);
}
