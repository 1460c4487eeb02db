/*
 * Opens projects on the screen, works their billing plan as a user would, and compares what is
 * shown with what the API returns. Several tests change the project through the API after it was
 * opened, as a colleague would, to check that a press confirms no plan other than the one on the
 * screen. Others queue a refusal with `standIn.next`, which has to happen before the step that
 * sends the request.
 */
import { cleanup, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { button, choose, createProject, enter, openProject, press, standIn } from '../../../tests/open-project';
import { browserAsks } from '../../../tests/question';
import { testSession } from '../../../tests/session';
import { patchCompany } from '../../companies/company-api';
import { recordPayment } from '../../invoices/detail/detail-api';
import { approveInvoice, createInvoice, getInvoice, patchInvoice, submitInvoice } from '../../invoices/invoice-api';
import type { InvoicePayload } from '../../invoices/invoice-payload';
import type { PaymentItem } from '../../state/payment-plan';
import { listApprovals } from '../../team/approval-list';
import { removeMember } from '../../team/member-api';
import { activateBillingSchedule, getBillingSchedule } from '../../work/billing/billing-api';
import { getWork, patchWork, type WorkBody } from '../../work/work-api';

// Vitest hoists this above the imports, so the modules imported above see the changed setting too.
// The rest of the module stays real.
vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

/**
 * A plan with one payment, billed on confirmation, into which the changes are merged. `value` is
 * separate because a plan in percents depends on it.
 */
const planOf = (changes: Partial<PaymentItem>, pricing: 'fee' | 'percent' = 'fee', value = 900): WorkBody => ({
  value,
  payment: { kind: 'items', pricing, items: [{ label: 'Sign', billWhen: { type: 'confirm' }, ...changes }] },
});
// Each row holds what the colleague did, the plan that was shown, the plan saved since, and the
// text that must then appear. The second keeps the total of 900 and changes just the parts. The
// third keeps the payments and changes just the project's value, so comparing the payments alone
// would miss it.
it.each<[string, WorkBody, WorkBody, RegExp]>([
  ['raised a fee', planOf({ amount: 900 }), planOf({ amount: 9000 }, 'fee', 9000), /\$9,000 · after/],
  [
    'split a fee',
    planOf({ amount: 900 }),
    planOf({ amount: 900, slices: ['Start', 'End'].map((label) => ({ label, percent: 50 })) }),
    /\$900 · 2 parts · after/,
  ],
  [
    'raised the amount that is billed by percents',
    planOf({ percent: 100 }, 'percent'),
    planOf({ percent: 100 }, 'percent', 9000),
    /100% · \$9,000 · after/,
  ],
])('confirms no plan in which a colleague has %s since it was shown', async (_, before, after, shown) => {
  const { id, getToken } = await createProject(before);
  await openProject(id);
  // Waits until the first plan is on the screen. If the colleague's change came earlier, the page
  // could load the new plan and there would be nothing to refuse.
  await button('Confirm billing plan');
  await patchWork(id, after, getToken);
  await press('Confirm billing plan');
  await screen.findByText(/^This billing plan has changed/);
  await screen.findByText(shown);
  // The first press has created no schedule. The second is made with the new plan in view, so it
  // goes through.
  expect(await getBillingSchedule(id, getToken)).toBeNull();
  await press('Confirm billing plan');
  await button('Stop billing');
});

it('payments at the end of a project follow its changed date, and are confirmed with it', async () => {
  // The payment carries its own copy of the end date, equal to the project's `due_date`. Editing
  // the project's date has to change both.
  const item = { label: 'Sign', amount: 900, billWhen: { type: 'end' }, endDate: '2026-12-15' } as const;
  const { id, getToken } = await createProject({
    due_date: '2026-12-15',
    payment: { kind: 'items', pricing: 'fee', items: [item] },
  });
  await openProject(id);
  await screen.findByText(/at end, Dec 15, 2026/);
  await press('Edit');
  enter('End date', '2027-01-15');
  await press('Save');
  await screen.findByText(/at end, Jan 15, 2027/);
  // Reads the project again, because the text on the screen could have changed without the payment
  // being saved.
  expect(await getWork(id, getToken)).toMatchObject({ payment: { items: [{ ...item, endDate: '2027-01-15' }] } });
});

it('an older plan needs its dates, and later milestones wait for the first payment', async () => {
  const milestones = [40, 60].map((percent) => ({ label: `Step ${percent}`, percent }));
  const { id, getToken } = await createProject({ payment: { kind: 'milestone', milestones } });
  // Makes the reading of the schedule fail. Until it has been read, it is unknown whether the plan
  // is confirmed already, so no button to confirm it may appear.
  standIn.next(`GET /api/works/${id}/billing-schedule`, { status: 409, detail: 'Not now.' });
  await openProject(id);
  await button('Try again');
  expect(screen.queryByText('Confirm billing plan')).toBeNull();
  await press('Try again');
  expect((await button('Confirm billing plan')).disabled).toBe(true);
  expect(screen.getByText(/^Add an estimated date for every milestone/)).toBeDefined();
  for (const { label } of milestones) enter(`Estimated date for ${label}`, '2031-03-01');
  await choose('Project manager (progress follow-ups)', 'Finn Berg');
  await userEvent.click(screen.getByLabelText('Ask for approval'));
  await press('Confirm billing plan');

  await screen.findByText(/That's you, so nothing is emailed/);
  // These elements are kept for the end of the test, where they are checked again. The amounts
  // show a project value of 1,000: 40% is $400 and 60% is $600.
  const rows = within(screen.getByRole('list', { name: 'Payments' })).getAllByRole('listitem');
  expect(rows.map(({ textContent }) => textContent)).toEqual([
    expect.stringContaining('$400.00Draft40% · est. 2031-03-01After Ana approves'),
    expect.stringContaining('$600.00Draft60% · est. 2031-03-01 · waits for previous milestone'),
  ]);
  const waiting = (await listApprovals(getToken)).filter(({ work_id }) => work_id === id);
  expect(waiting.map(({ object_type }) => object_type)).toEqual(['milestone', 'billing_event', 'billing_event']);
  // The new invoices make the panel read the schedule again, which must not replace its rows.
  await screen.findByRole('tab', { name: /Money\s*2/ });
  // A row that had been replaced would be detached from the document, even if the new one had the
  // same text.
  expect(rows.every((row) => row.isConnected)).toBe(true);
});

it('dates entered for an older plan leave alone what a colleague changes in it', async () => {
  // Hides the helper of the same name above; this one takes the percents of the milestones.
  const planOf = (...percents: number[]): WorkBody => ({
    payment: { kind: 'milestone', milestones: percents.map((percent, at) => ({ label: `Step ${at}`, percent })) },
  });
  const { id, getToken } = await createProject(planOf(40, 60));
  await openProject(id);
  await button('Confirm billing plan');
  for (const at of [0, 1]) enter(`Estimated date for Step ${at}`, '2031-03-01');
  // The dates were entered while 40 and 60 percent were shown. The first press therefore confirms
  // nothing and shows 45 and 55 percent instead.
  await patchWork(id, planOf(45, 55), getToken);
  await press('Confirm billing plan');
  await screen.findByText('45% · $450.00');
  // The dates are not entered again before this press, so the check below proves that they were
  // kept and joined to the colleague's percents.
  await press('Confirm billing plan');
  await button('Stop billing');
  expect((await getBillingSchedule(id, getToken))?.events).toMatchObject([
    { percent: 45, forecast_date: '2031-03-01' },
    { percent: 55, forecast_date: '2031-03-01' },
  ]);
});

it('dates entered for a plan that is then changed leave no question behind', async () => {
  const payment: WorkBody['payment'] = { kind: 'milestone', milestones: [{ label: 'Step', percent: 100 }] };
  const { id, getToken } = await createProject({ payment });
  await openProject(id);
  await button('Confirm billing plan');
  enter('Estimated date for Step', '2031-03-01');
  // Only the value changes, so the one milestone of 100% goes from the earlier value to $9,000.
  await patchWork(id, { value: 9000, payment }, getToken);
  await press('Confirm billing plan');
  await screen.findByText('100% · $9,000.00');
  // A date was typed and the plan was not confirmed, yet this must not count as unsaved input.
  expect(browserAsks()).toBe(false);
});

it('a refused plan whose dates were saved already is confirmed by the next press', async () => {
  const { id } = await createProject({
    payment: { kind: 'milestone', milestones: [{ label: 'Step', percent: 100 }] },
  });
  const w = await openProject(id);
  await button('Confirm billing plan');
  enter('Estimated date for Step', '2031-03-01');
  // Refuses the activation alone. The dates are saved by a separate request, which still succeeds.
  standIn.next(`POST /api/works/${id}/billing-schedule/activate`, { status: 409, detail: 'Not now.' });
  await press('Confirm billing plan');
  await screen.findByText('Not now.');
  // Waits until the saved date has reached the workspace's own list. The next press must not
  // mistake this change, which the user made, for one by a colleague.
  await waitFor(() => expect(JSON.stringify(w.getState().lists.works.value)).toContain('2031-03-01'));
  await press('Confirm billing plan');
  await button('Stop billing');
});

it('a schedule that cannot be read hides no invoices', async () => {
  const item = { label: 'Sign', amount: 900, billWhen: { type: 'confirm' } } as const;
  const { id, getToken } = await createProject({ payment: { kind: 'items', pricing: 'fee', items: [item] } });
  // Confirmed through the API before the page opens, so a draft invoice exists that the page has
  // to show even without the schedule.
  await activateBillingSchedule(id, getToken);
  standIn.next(`GET /api/works/${id}/billing-schedule`, { status: 409, detail: 'Not now.' });
  await openProject(id);
  await within(await screen.findByRole('region', { name: 'Invoices' })).findByRole('button', { name: /^Draft/ });
  await press('Try again');
  await screen.findByRole('list', { name: 'Payments' });
  // The pattern fits both "Invoices" and "Other invoices". Once the schedule is read, the invoice
  // belongs to a payment and must not be listed a second time.
  expect(screen.queryByRole('region', { name: /nvoices$/ })).toBeNull();
});

it('promises no mail to an approver who has left', async () => {
  const item = { label: 'Sign', amount: 900, billWhen: { type: 'confirm' } } as const;
  const { id, getToken } = await createProject({ payment: { kind: 'items', pricing: 'fee', items: [item] } });
  const { user } = await (await testSession(standIn, 'finance+ana@x.co')).getMe();
  await activateBillingSchedule(id, getToken, { ask_for_approval: true, confirmer_user_id: user.id });
  await openProject(id);
  await screen.findByText(/They get an email when an invoice is waiting/);
  // Removes the first page, so that the text found next comes from a page opened after the member
  // has left.
  cleanup();
  await removeMember(user.id, getToken);
  await openProject(id);
  await screen.findByText(/They have left, so nobody gets an email/);
});

it('an ended fee is turned on only with a new end date that is not past', async () => {
  // The end date is past already, so the fee has ended by the time its plan is confirmed.
  const fee = { label: 'Care', amount: 90, billWhen: { type: 'calendar' }, endDate: '2020-01-01' } as const;
  const { id, getToken } = await createProject({ payment: { kind: 'items', items: [fee] } });
  await activateBillingSchedule(id, getToken);
  await openProject(id);
  await press('Turn on');
  // Later than the old end date but still in the past, so the button has to stay disabled.
  enter('New end date', '2021-01-01');
  expect((await button('Turn on')).disabled).toBe(true);
  enter('New end date', '2099-01-01');
  await press('Turn on');
  await screen.findByText(/Bills on day 1 until 2099-01-01\./);
});

it('shows a fee that is not invoiced yet in the currency of its client', async () => {
  const fee = { label: 'Care', amount: 90, billWhen: { type: 'calendar' } } as const;
  const { id, company_id, getToken } = await createProject({ payment: { kind: 'items', items: [fee] } });
  // Changed after the project was created. No invoice exists yet that could supply a currency, so
  // it has to come from the client.
  await patchCompany(company_id, { currency: 'EUR' }, getToken);
  await activateBillingSchedule(id, getToken);
  await openProject(id);
  await screen.findByText('€90.00');
});

it('a plan that a colleague has just confirmed keeps their choices', async () => {
  const fee = { label: 'Care', amount: 90, billWhen: { type: 'calendar', dayOfMonth: 1 } } as const;
  const { id, getToken } = await createProject({ payment: { kind: 'items', items: [fee] } });
  await openProject(id);
  await button('Confirm billing plan');
  // The page still shows the plan as unconfirmed and without approval while the colleague turns
  // approval on and confirms it.
  await patchWork(id, { ask_for_approval: true }, getToken);
  await activateBillingSchedule(id, getToken, { ask_for_approval: true });
  await press('Confirm billing plan');
  await screen.findByText(/^This billing plan has changed/);
  await button('Stop billing');
  // The press from the outdated page must not write its own setting over the colleague's.
  expect((await getWork(id, getToken)).ask_for_approval).toBe(true);
  expect(screen.queryByRole('button', { name: 'Confirm billing plan' })).toBeNull();
});

it('lists each invoice at its own amount and what is left to pay of it, and below the plan those that belong to none of its payments', async () => {
  const item = { label: 'Sign', amount: 900, billWhen: { type: 'confirm' } } as const;
  const { id, company_id, getToken } = await createProject({
    payment: { kind: 'items', pricing: 'fee', items: [item] },
  });
  const { events } = await activateBillingSchedule(id, getToken);
  // The price differs from the plan's 900, and the currency becomes EUR, so €1,000.50 on the
  // screen can come from nowhere but the invoice.
  const line = { sku: '', description: 'Sign', qty: 1, unit_price: 1000.5, discount_pct: 0, tax_pct: 0 };
  await patchInvoice(events[0]?.invoice_id ?? 0, { currency: 'EUR', lines: [line] }, getToken);
  // Belongs to the project but was not made by its plan, so it has to appear under "Other
  // invoices".
  const byHand = { company_id, work_id: id, terms: 'net_30', currency: 'USD', lines: [{ ...line, unit_price: 70 }] };
  const { id: byHandId } = await createInvoice(byHand as InvoicePayload, getToken);
  // Brings an invoice to the point where it can be paid, then pays a part. It is read again after
  // each step, because submitting may or may not leave it in review and approving changes it once
  // more.
  const payPart = async (one: number, amount: number) => {
    await submitInvoice(one, getToken);
    if ((await getInvoice(one, getToken)).status === 'in_review') await approveInvoice(one, getToken);
    await recordPayment(await getInvoice(one, getToken), { amount, reference: '', confirmed: true }, getToken);
  };
  await payPart(events[0]?.invoice_id ?? 0, 1000);
  // Leaves 70 − 9.50 = $60.50, as the payment above leaves 1,000.50 − 1,000 = €0.50.
  await payPart(byHandId, 9.5);
  await openProject(id);
  const payments = await screen.findByRole('list', { name: 'Payments' });
  await within(payments).findByText('€1,000.50');
  await within(payments).findByText('€0.50 left');
  const others = screen.getByRole('region', { name: 'Other invoices' });
  expect(
    within(others)
      .getAllByRole('button')
      .map(({ textContent }) => textContent),
  ).toEqual([expect.stringMatching(/\$60\.50 left.*\$70/)]);
});

// Each row holds the name of the change, the change itself and the exact notice expected after
// saving. On completion the notice names just Care, because Sign was billed once, on confirmation,
// and the recurring fee goes on.
it.each<[string, () => unknown, string]>([
  [
    'a raised fee',
    () => enter('Payment 1 amount', '950'),
    'The invoices of the confirmed plan stay as they are. Correct the drafts, or add an invoice.',
  ],
  [
    'a raised recurring fee',
    () => enter('Payment 2 amount', '95'),
    'Drafts stay as they are, and the recurring fee goes on as confirmed: turn it off in the payment schedule, and confirm the new one in another project.',
  ],
  [
    'its completion',
    () => choose('Status', 'Completed'),
    'Still billed: Care ($90.00). Turn off in the payment schedule what has ended.',
  ],
])('a project with a confirmed plan tells after %s what its billing goes on with', async (_, change, told) => {
  // The order matters: the fields "Payment 1 amount" and "Payment 2 amount" used above are those
  // of Sign and Care.
  const items: PaymentItem[] = [
    { label: 'Sign', amount: 900, billWhen: { type: 'confirm' } },
    { label: 'Care', amount: 90, additional: 'retainer', billWhen: { type: 'calendar', dayOfMonth: 1 } },
  ];
  const { id, getToken } = await createProject({ value: 900, payment: { kind: 'items', pricing: 'fee', items } });
  await activateBillingSchedule(id, getToken);
  const w = await openProject(id);
  await press('Edit');
  await change();
  await press('Save');
  // Compares the whole message in the state, so a change of wording or of the formatted amount
  // fails here.
  await waitFor(() => expect(w.getState().notice?.message).toBe(told));
});
