import { afterEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { sampleContractPdf } from '../../../tests/sample-contract';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { createCompany, getCompany } from '../../companies/company-api';
import { uploadCompanyFiles } from './company-uploads';

afterEach(() => vi.unstubAllGlobals());

async function start() {
  const standIn = createStandIn();
  const { getToken } = await testSession(standIn, 'ana@x.co');
  // App code asks for bare paths, which get the test origin and the `/api` prefix. A path that
  // starts with `http` is already complete and passes unchanged.
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask)),
  );
  // No `billing_line2` is given, so a unit found later can only come from the uploaded PDF.
  const { id } = await createCompany(
    { name: 'Wrenfield', type: 'supplier', billing_line1: '7 Slipway Road' },
    getToken,
  );
  return { standIn, companyId: id, getToken };
}

it.each([
  [undefined, 'Suite 210'],
  ['vendor_agreement', 'Suite 210'],
  ['insurance_certificate', ''],
])('a file that counts toward %s gives the company the unit "%s"', async (kind, unit) => {
  const { companyId, getToken } = await start();
  const file = new File([new Uint8Array(sampleContractPdf().buffer)], 'scan.pdf');
  await uploadCompanyFiles([file], { companyId, kind, getToken });
  expect((await getCompany(companyId, getToken)).billing_line2 ?? '').toBe(unit);
});

it('a file that the server keeps as sensitive is not read', async () => {
  const { companyId, getToken } = await start();
  const file = new File([new Uint8Array(sampleContractPdf().buffer)], 'w-9.pdf');
  // No kind is passed, which in the table above lets the address through, so here only the
  // server's `sensitive` answer can hold it back.
  await uploadCompanyFiles([file], { companyId, getToken });
  expect((await getCompany(companyId, getToken)).billing_line2 ?? '').toBe('');
});

it('names the files that a refused upload has left out', async () => {
  const { standIn, ...upload } = await start();
  const files = ['a.txt', 'b.txt'].map((name) => new File([name], name));
  // One refusal is queued, yet both names are expected: the batch must stop at the first failure.
  standIn.next('POST /api/files/upload-url', { status: 409, detail: 'No room.' });
  await expect(uploadCompanyFiles(files, upload)).rejects.toThrow(
    'No room. a.txt, b.txt were not stored. Upload them again.',
  );
});
