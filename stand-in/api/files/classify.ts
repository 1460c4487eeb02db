import { Hono } from 'hono';
import type { Env } from '../../routing/answers.ts';
import { listedCompanies } from '../companies.ts';
import { readUpload } from './uploads.ts';

const KINDS = { bill: /invoice|bill/, receipt: /receipt/, ap_contract: /vendor|supplier/, ar_contract: /agreement/ };

/** Classifies a file by its name alone. */
export const classify = new Hono<Env>().post('/contracts/classify', async (c) => {
  const name = (await readUpload(c)).content.filename.toLowerCase();
  const type = Object.entries(KINDS).find(([, words]) => words.test(name))?.[0] ?? 'other';
  const party = listedCompanies(c).find((company) => name.includes(company.name.toLowerCase()));
  return c.json({ type, party_name: party?.name ?? null });
});
