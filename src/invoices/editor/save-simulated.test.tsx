import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { findArDoc, newInvoiceLine } from '../../sample-ledger/ledger';
import { sampleWorkspace } from '../../sample-ledger/sample-workspace';
import type { ActionResult } from '../../state/updates';
import type { Editor } from './editor';
import { InvoiceEditor } from './InvoiceEditor';
import type { Payment } from './readings';
import { saveSimulatedDrafts, saveSimulatedInvoice } from './save-simulated';

it('saves into the ledger, refuses what lacks lines or a PO, and opens the draft as it was saved', async () => {
  const sample = sampleWorkspace();
  // The ledger has no discount on a whole invoice.
  const invoiceTemplate = { ...sample.invoiceTemplate, showDiscountRow: true, discountRowPercent: 10 };
  const data = { ...sample, invoiceTemplate };
  const seed = { companyId: data.ar?.profiles.find(({ poRequired }) => poRequired)?.companyId };
  let result: ActionResult = { ok: true, data, message: '' };
  const ignored = { onClose() {}, onApply() {}, onToast() {}, onLiveChanged() {}, onCompanyCreated() {} };
  const open = () =>
    render(
      <AuthContext value={{ getToken: null } as AuthContextValue}>
        <InvoiceEditor
          customerRights={{ maySee: true, mayManage: true }}
          {...ignored}
          seed={seed}
          data={result.data}
          liveCompanies={[]}
          liveWorks={[]}
          invoices={result.data.invoices}
          editingInvoiceId={result.invoiceId}
          onOpenInvoice={() => {}}
          onRun={(action) => {
            result = action();
          }}
        />
      </AuthContext>,
    );
  const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));

  const { unmount } = open();
  await press('Submit for approval');
  expect(result).toEqual({ ok: false, data, message: 'Add at least one line item before submitting.' });
  expect(screen.queryByLabelText(/discount/i)).toBeNull();
  await userEvent.type(screen.getByLabelText('Description'), 'Audit{Enter}');
  await press('Submit for approval');
  expect(result.message).toBe('Customer PO is required for this customer.');
  await userEvent.type(screen.getByLabelText('PO number'), '77');
  await userEvent.click(screen.getByLabelText('Tax exempt'));
  await press('Save draft');
  const saved = { version: 2, customerPo: '77', lines: [{ description: 'Audit', taxPct: 8.25 }] };
  expect(findArDoc(result.data, result.invoiceId ?? '')).toMatchObject(saved);

  unmount();
  open();
  await press('Save draft');
  expect(findArDoc(result.data, result.invoiceId ?? '')).toMatchObject(saved);
  await userEvent.clear(screen.getByLabelText('Tax rate'));
  await userEvent.paste('5');
  await press('Save draft');
  expect(findArDoc(result.data, result.invoiceId ?? '')?.lines).toMatchObject([{ taxPct: 5 }]);
});

it('submits no invoice whose due date has passed', () => {
  const host = { data: sampleWorkspace(), onRun: (action: () => ActionResult) => void action() };
  const form = { companyId: 'co-summit', terms: 'Net 30', customDueDate: new Date(2020, 0, 8) };
  expect(() => saveSimulatedInvoice({ host, form } as unknown as Editor, [], true)).toThrow('Jan 8, 2020, has passed');
});

it("makes the draft of a contract's open payment as the form has it", () => {
  const data = sampleWorkspace();
  const payment = { id: 'p1', label: 'Deposit', amount: 1000, dueHint: 'On signing', lines: [] } as unknown as Payment;
  let result: ActionResult | undefined;
  const editor = {
    host: { data, onRun: (action: () => ActionResult) => (result = action()) },
    form: { companyId: 'co-summit', terms: 'Net 30', currency: 'USD', customDueDate: new Date(2031, 0, 8) },
    works: [],
    settings: {},
    reading: { plan: { openId: 'p1' }, choices: { values: {} } },
  } as unknown as Editor;
  const line = newInvoiceLine({ sku: '', description: 'Deposit', qty: 1, unitPrice: 1000, discountPct: 10 });
  saveSimulatedDrafts(editor, [payment], [line, newInvoiceLine({ sku: '', qty: 1 })]);
  expect(result?.data.invoices[0]).toMatchObject({ amount: 900, dueDate: 'Jan 8, 2031' });
  expect(findArDoc(result?.data ?? data, result?.data.invoices[0]?.id ?? '')?.lines).toHaveLength(1);
});
