import { cleanup, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { drawWide } from '../../../tests/draw-wide';
import { holdAnswer, openWorkspace, settled } from '../../../tests/open-workspace';
import { TEST_ORIGIN } from '../../../tests/session';
import { sampleWorkspace } from '../../sample-ledger/sample-workspace';
import { cloneInvoiceTemplate } from '../../state/invoice-template';
import { Templates } from '../sections/settings/Templates';
import { createWorkspace } from '../workspace';

const openSample = () =>
  createWorkspace({ user: null, me: null, getToken: null }, new URL(`${TEST_ORIGIN}/app`), sampleWorkspace());

it('gives the sample its three templates', () => {
  const w = openSample();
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

it('only the sample tells who made a template, and when it last changed', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/settings/templates');
  const headings = () => screen.getAllByRole('columnheader').map(({ textContent }) => textContent);
  drawWide(w, <Templates />);
  expect(headings()).toEqual(['Name', 'Type', 'Actions']);
  cleanup();
  drawWide(openSample(), <Templates />);
  expect(headings()).toEqual(['Name', 'Type', 'Created by', 'Last updated', 'Actions']);
});
