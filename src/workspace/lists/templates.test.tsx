import { expect, it } from 'vitest';
import { holdAnswer, openWorkspace, settled } from '../../../tests/open-workspace';
import { TEST_ORIGIN } from '../../../tests/session';
import { sampleWorkspace } from '../../sample-ledger/sample-workspace';
import { cloneInvoiceTemplate } from '../../state/invoice-template';
import { createWorkspace } from '../workspace';

it('gives the sample its three templates', () => {
  const w = createWorkspace({ user: null, me: null, getToken: null }, new URL(`${TEST_ORIGIN}/app`), sampleWorkspace());
  expect(w.getState().lists.templates.value).toMatchObject([
    { name: 'Standard invoice', live: true, defaults: w.getState().data.invoiceTemplate },
    { name: 'Deposit invoice', live: false, defaults: { paymentTerms: 'net_15', layoutStyle: 'minimal' } },
    { name: 'Recurring services', live: false, defaults: { paymentTerms: 'net_45', layoutStyle: 'modern' } },
  ]);
});

it('gives templates the invoice defaults, also when those arrive after them', async () => {
  const answer = holdAnswer('/api/invoice-template');
  const { w } = await openWorkspace('ana@x.co', '/app/settings/templates');
  expect(w.getState().lists.templates.value.length).toBeGreaterThan(0);
  answer();
  await settled();
  const { lists, data } = w.getState();
  for (const { defaults } of lists.templates.value)
    expect(defaults).toEqual(cloneInvoiceTemplate(data.invoiceTemplate));
});
