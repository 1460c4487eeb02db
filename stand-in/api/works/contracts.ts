/*
 * Reads contract text and turns it into suggested fields for a company or a work, or into a guess
 * at the kind of document. The text comes from the request's body or an uploaded file, and
 * contractFacts extracts the facts that the readings are built from. Nothing is stored here: each
 * route just answers with what it found.
 */
import { type Context, Hono } from 'hono';
import type { ContractExtraction } from '../../../src/contracts/read-contract.ts';
import { may } from '../../data/rights.ts';
import { type ContractFacts, contractFacts } from '../../files/contract-facts.ts';
import { readText } from '../../files/pages.ts';
import { type Env, read, refuse } from '../../routing/answers.ts';
import { listedCompanies } from '../companies/companies.ts';
import { readUpload } from '../files/uploads.ts';

type Call = Context<Env>;

/**
 * The order matters, because the first kind that matches wins. A "Vendor agreement" is an
 * ap_contract, since that pattern is tried before the one for agreements.
 */
const KINDS = {
  bill: /invoice|\bbill\b/i,
  receipt: /receipt/i,
  ap_contract: /vendor|supplier/i,
  ar_contract: /agreement|contract|statement of work|\bsow\b/i,
};

const factsOf = (c: Call, text: string) => contractFacts(text, c.var.organization.name);
export const pastedText = async (c: Call) => (await read(c, { text: 'string' })).text;
export const uploadedText = async (c: Call) => readText((await readUpload(c)).content.bytes);
/**
 * Text of nothing but white space is refused with 422. Other text is passed on untrimmed.
 */
export const demandText = (text: string) =>
  text.trim() ? text : refuse(422, 'No text could be read from this document.');
/**
 * An empty array adds nothing in flatMap, so missing facts leave no gaps in the summary.
 */
const present = (lines: (string | false | undefined)[]) => lines.flatMap((line) => line || []);

function contractReading(c: Call, text: string): ContractExtraction {
  const { heading, party, isVendor, address, contactName, contactEmail, contactPhone, terms, fees } = factsOf(c, text);
  return {
    name: party,
    type: isVendor ? 'supplier' : 'customer',
    contact_name: contactName,
    contact_email: contactEmail,
    contact_phone: contactPhone,
    contacts: contactName ? [{ name: contactName, email: contactEmail, phone: contactPhone, role: 'Primary' }] : [],
    billing_address: address,
    terms,
    currency: 'USD',
    doc_kind: /statement of work|\bsow\b/i.test(heading) ? 'sow' : 'contract',
    proposed_invoices: fees.map(({ label, amount, due }) => ({
      label,
      amount,
      terms,
      due_hint: due,
      lines: [{ description: label, qty: 1, unit_price: amount }],
    })),
    summary: present([
      party && `Company ${party}`,
      contactName && `Contact ${contactName}`,
      terms && `Terms ${terms}`,
      fees.length > 0 && `${fees.length} billing milestone${fees.length === 1 ? '' : 's'} proposed`,
    ]),
  };
}

/**
 * Picks the plan from the fees: a single monthly fee recurs, other fees become milestones, and
 * without fees there is no plan. A fee of 2,500 in a total of 10,000 gets 25 percent, and one of
 * 1,000 in 3,000 gets 33.33. A total of 0 gives 0 instead of a division by zero.
 */
function planOf({ fees, total, start, end }: ContractFacts) {
  // Either the label or the due text may mention the month. Two monthly fees still become
  // milestones.
  if (fees.length === 1 && /month/i.test(`${fees[0]?.label} ${fees[0]?.due}`)) {
    return { kind: 'recurring', frequency: 'monthly', start, end };
  }
  const milestones = fees.map(({ label, amount, due }) => ({
    label,
    amount,
    percent: total && Math.round((amount / total) * 10_000) / 100,
    forecastDate: /^\d{4}-\d\d-\d\d$/.test(due) ? due : undefined,
  }));
  return milestones.length > 0 ? { kind: 'milestone', milestones } : undefined;
}

/**
 * The summary leaves out what was not found, and a value of 0 counts as not found. A total of 1500
 * reads "Value $1,500.00".
 */
function workReading(c: Call, text: string) {
  const facts = factsOf(c, text);
  const { title, description, total, start, end, party } = facts;
  return {
    title,
    description,
    amount: total,
    start_date: start,
    end_date: end,
    company_name: party,
    payment_plan: planOf(facts),
    summary: present([
      party && `Matched client ${party}`,
      total > 0 && `Value $${total.toLocaleString('en-US', { minimumFractionDigits: 2 })}`,
      start && `Starts ${start}`,
      end && `Ends ${end}`,
    ]),
  };
}

/** Reads contracts for a company's fields and for a project's. Nothing is translated. */
export const contracts = new Hono<Env>()
  .post('/contracts/extract', async (c) => c.json(contractReading(c, demandText(await pastedText(c)))))
  .post('/contracts/extract-file', async (c) => {
    const text = demandText(await uploadedText(c));
    return c.json({ ...contractReading(c, text), text, fee_rows: [] });
  })
  .post('/contracts/text', async (c) => c.json({ text: await uploadedText(c) }))
  .post('/contracts/classify', async (c) => {
    const { filename, bytes } = (await readUpload(c)).content;
    // Unlike the extracting routes, this one accepts a document without readable text, because the
    // file name can still tell its kind.
    const { heading, party, isVendor } = factsOf(c, await readText(bytes));
    const kindOf = (words: string) => Object.entries(KINDS).find(([, kind]) => kind.test(words))?.[0];
    // The heading is tried against all kinds before the file name is, so a file called receipt.pdf
    // with the heading "Invoice" is a bill.
    const type = kindOf(heading) ?? kindOf(filename) ?? 'other';
    // Without the right to view companies, no stored name is matched, so the answer can't reveal
    // that such a company exists.
    const companies = may(c, 'view_companies') ? listedCompanies(c) : [];
    // A fallback for text that names no party: a file called "orvik-2.pdf" matches the company
    // Orvik.
    const named = companies.find(({ name }) => filename.toLowerCase().includes(name.toLowerCase()));
    return c.json({
      type: type === 'ar_contract' && isVendor ? 'ap_contract' : type,
      party_name: party ?? named?.name ?? null,
    });
  })
  .post('/works/extract', async (c) => c.json(workReading(c, demandText(await pastedText(c)))))
  .post('/works/extract-file', async (c) => c.json(workReading(c, demandText(await uploadedText(c)))));
