import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../stand-in/stand-in.ts';
import { SAMPLE_CONTRACT, sampleContractPdf } from '../../tests/sample-contract';
import { TEST_ORIGIN, testSession } from '../../tests/session';
import { createCompany, getCompany } from '../companies/company-api';
import type { TokenGetter } from '../lib/requests/api';
import { classifyDocument } from './classify-document';
import { applyContractAddress, extractContractFile, extractContractText, readDocumentText } from './contract-api';
import { paymentPlanFromProposedInvoices } from './proposed-plan';

let getToken: TokenGetter;
let bodies: unknown[];

beforeEach(async () => {
  const standIn = createStandIn();
  ({ getToken } = await testSession(standIn, 'ana@x.co'));
  // Emptied after the session is made and before `fetch` is stubbed, so the list holds only what
  // the test itself sends.
  bodies = [];
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    bodies.push(ask?.body);
    // The app asks for a bare path, while `Request` needs a full address here, so the origin and
    // the `/api` prefix are put in front.
    return standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
  });
});
afterEach(() => vi.unstubAllGlobals());

/**
 * Has no MIME type, so `readDocumentText` must recognize it by its `.pdf` ending.
 */
const contract = new File([new Uint8Array(sampleContractPdf().buffer)], 'scan.pdf');

it('reads client, contacts, address and plan from a real PDF', async () => {
  const { client, contact, milestones } = SAMPLE_CONTRACT;
  const draft = await extractContractFile(contract, getToken);
  expect(draft).toMatchObject({
    name: client,
    terms: 'Net 15',
    contacts: [{ name: 'Accounts payable', email: 'ap@wrenfield.example' }, contact],
    billingAddress: { line1: '7 Slipway Road', line2: 'Suite 210', city: 'Camden' },
  });
  // Each milestone of the sample must become one item: its due words are kept as `dueHint`, and
  // billing waits for a confirmation.
  expect(paymentPlanFromProposedInvoices(draft.proposedInvoices).items).toEqual(
    milestones.map(({ label, amount, due }) => ({ label, amount, dueHint: due, billWhen: { type: 'confirm' } })),
  );
  expect(await classifyDocument(contract, getToken)).toEqual({ type: 'ar_contract', partyName: client });
});

it('sends a language only when one is chosen', async () => {
  await extractContractText('Fee: $5', getToken, '');
  await extractContractText('Fee: $5', getToken, 'French');
  // The bodies are compared as raw JSON, so the order of the keys counts too. The empty language
  // must leave no key behind.
  expect(bodies).toEqual(['{"text":"Fee: $5"}', '{"text":"Fee: $5","language":"French"}']);
});

// The upper-case name shows that the ending is matched in any letter case. A Word file gives the
// empty text without a request.
it('asks nothing for the text of a text file or a Word file', async () => {
  expect(await readDocumentText(new File(['Hello'], 'A.TXT'), getToken)).toBe('Hello');
  expect(await readDocumentText(new File(['PK'], 'a.docx'), getToken)).toBe('');
  expect(bodies).toEqual([]);
});

it('gives a company the suite that its contract names once, and never fails', async () => {
  const address = { billing_line1: '7 Slipway Road', billing_city: 'Camden' };
  const { id } = await createCompany({ name: 'Wrenfield', type: 'customer', ...address }, getToken);
  expect(await applyContractAddress(id, contract, getToken)).toBe(true);
  expect(await getCompany(id, getToken)).toMatchObject({ ...address, billing_line2: 'Suite 210' });
  // The suite was saved by the first call, so the second finds nothing to change and answers
  // false.
  expect(await applyContractAddress(id, contract, getToken)).toBe(false);
  // No company was made with this id; the answer must be false, not a rejected promise.
  expect(await applyContractAddress(999_999, contract, getToken)).toBe(false);
});
