import { expect, it } from 'vitest';
import { openWorkspace, settled } from '../../../tests/open-workspace';
import { createCompany } from '../../companies/company-api';
import type { Server } from '../state';
import { takeAddedSuggestion } from './inbox';

it('shows the new vendor that came with a bill from the mail', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app');
  const { getToken } = w.getState().server as Server;
  await createCompany({ name: 'Tarn Paper', type: 'supplier' }, getToken);
  takeAddedSuggestion(w, { result_type: 'bill', result_id: 1 });
  await settled();
  expect(w.getState().lists.directory.value.companies.map(({ name }) => name)).toContain('Tarn Paper');
});
