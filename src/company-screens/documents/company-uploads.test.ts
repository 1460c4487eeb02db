import { afterEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { sampleContractPdf } from '../../../tests/sample-contract';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { createCompany, getCompany } from '../../companies/company-api';
import { uploadCompanyFiles } from './company-uploads';

afterEach(() => vi.unstubAllGlobals());

it.each([
  [undefined, 'Suite 210'],
  ['vendor_agreement', 'Suite 210'],
  ['insurance_certificate', ''],
])('a file that counts toward %s gives the company the unit "%s"', async (kind, unit) => {
  const standIn = createStandIn();
  const { getToken } = await testSession(standIn, 'ana@x.co');
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask)),
  );
  const { id } = await createCompany({ name: 'Wrenfield', type: 'supplier' }, getToken);
  const file = new File([new Uint8Array(sampleContractPdf().buffer)], 'scan.pdf');
  await uploadCompanyFiles([file], { companyId: id, kind, getToken });
  expect((await getCompany(id, getToken)).billing_line2 ?? '').toBe(unit);
});
