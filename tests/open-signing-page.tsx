// The page behind a signer's link, with a server that answers from `record`. Each test gets a fresh record.
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter, Route, Routes } from 'react-router';
import { afterEach, beforeEach, vi } from 'vitest';
import type { SignatureField, SigningRecord } from '../src/esign/signature-records';
import { SigningPage } from '../src/esign/signing/SigningPage';
import { API_BASE_URL } from '../src/lib/build-settings';

/**
 * Belongs to signer 7, the active one in `record`, unless `more` names another.
 */
export const field = (id: number, more: Partial<SignatureField>): SignatureField => ({
  id,
  request_file_id: 1,
  page: 0,
  x: 10,
  y: 10,
  width: 20,
  height: 4,
  field_type: 'name',
  signer_id: 7,
  ...more,
});

export let record: SigningRecord;
/** The writes of the page, by method and the path after the token. */
export let sent: { call: string; body?: unknown }[];
/** Answers that replace the usual one once, by method and the path after the token. */
export let answers: Record<string, () => Response | Promise<Response>>;
/**
 * Fails as `fetch` does when the connection is lost: it rejects, and there is no response to read.
 */
export const drop = () => Promise.reject(new TypeError('Failed to fetch'));
/**
 * Without a detail the body is an empty object, as JSON leaves out undefined values.
 */
export const refusal = (status: number, detail?: string) => () => Response.json({ detail }, { status });

beforeEach(() => {
  // Mixes the cases that the page must tell apart: fields of the active signer, one that signer 8
  // has filled in already, and in the second file one that belongs to nobody. The second label has
  // a double space and a blank line to write on.
  const lease = [
    field(1, { field_type: 'signature', y: 80 }),
    field(2, { required: true, label: 'Full  name: ___' }),
    field(3, { field_type: 'checkbox', value: 'yes' }),
    field(4, { field_type: 'date', signer_id: 8, value: '2026-01-02' }),
  ];
  record = {
    status: 'sent',
    active_signer: { id: 7, status: 'opened' },
    subject: 'Lease',
    message: '<p>Sign&nbsp;here</p><p>today &lt;b&gt;</p>',
    documents: [
      { id: 1, filename: 'Lease.pdf', page_count: 2, fields: lease },
      { id: 2, filename: 'Rules.pdf', page_count: 1, fields: [field(5, { field_type: 'date', signer_id: null })] },
    ],
  };
  sent = [];
  answers = {};
  vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:page');
  vi.stubGlobal('fetch', async (address: string, { method, body }: RequestInit) => {
    // Leaves the method and what follows the token: loading the record becomes "GET", and a POST
    // to `/x` under it becomes "POST /x". Only the default token is cut off, so with another one
    // the whole address stays.
    const call = `${method} ${address.replace(`${API_BASE_URL}/sign/a%2Fb%3F`, '')}`.trim();
    if (method !== 'GET') sent.push({ call, body: body && JSON.parse(String(body)) });
    const answer = answers[call];
    // Removed before it is used, so the same call gets the usual record next time. A test can thus
    // let one try fail and the next succeed.
    delete answers[call];
    return answer ? answer() : Response.json(record);
  });
});
afterEach(() => void vi.unstubAllGlobals());

/**
 * The token holds an escaped slash and question mark. The route decodes them, so the page must
 * encode the token again for its requests to match the calls above.
 */
export const openSigningPage = (token = 'a%2Fb%3F') =>
  render(
    <MemoryRouter initialEntries={[`/sign/${token}`]}>
      <Routes>
        <Route path="sign/:token" element={<SigningPage />} />
      </Routes>
    </MemoryRouter>,
  );
export const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }));
export const heading = (name: string) => screen.findByRole('heading', { name });
export const errorLine = async () => (await screen.findByRole('alert')).textContent;

export async function fillAndReview() {
  await userEvent.type(await screen.findByRole('textbox', { name: 'Name' }), 'Sam');
  await press('Add Signature');
  await press('Type');
  // The keys go to whatever has the focus, so choosing "Type" must have put it in the signature's
  // field. The spaces around the name are typed on purpose, and Enter confirms.
  await userEvent.keyboard(' Sam Ortiz {Enter}');
  await press('Finish');
}
