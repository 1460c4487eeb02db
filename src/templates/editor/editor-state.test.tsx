/*
 * Exercises the template editor at three levels: store operations called directly, the whole
 * component driven through its controls, and the pure helpers for columns, totals and custom
 * layouts. `open` supplies an editor and inputs whose callbacks play the server, and a test
 * overrides just what it is about. Store tests patch the draft, await an operation and read the
 * state back. Component tests render with the inputs alone and judge by what is shown or handed to
 * `onSave`. The template `value` is shared between tests, so they spread it into copies instead of
 * changing it.
 */
import { render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { findBrokenFields } from '../../../tests/broken-fields';
import { deferred } from '../../../tests/deferred';
import { hasUnsaved } from '../../lib/leaving';
import { defaultInvoiceTemplate, type InvoiceTemplate } from '../../state/invoice-template';
import type { TemplateEdits } from '../template-operations';
import { withColumnMoved } from './columns';
import {
  addDefaultAttachments,
  createEditor,
  discardTemplateChanges,
  type EditorInputs,
  isUnsaved,
  matchTemplateSample,
  patchDraft,
  removeDefaultAttachment,
  requestTemplateSave,
  resetToRecommendedDefaults,
  saveTemplate,
  takeSaved,
} from './editor-state';
import { InvoiceTemplateEditor } from './InvoiceTemplateEditor';
import { removeHiddenRegions, renderPaperPreview } from './paper-layout';
import { paperPreviewValues, sampleTotals } from './sample-invoice';

const value = defaultInvoiceTemplate('Studio', 'ana@x.co');
/**
 * The form of the id matters: the editor reads a string of digits such as '7' as the number of a
 * stored file to delete, while for an id such as 'a' it makes no delete call.
 */
const upload = (id: string) => ({ id, name: `${id}.pdf`, size: 1 });

function open(given: Partial<EditorInputs> = {}) {
  const inputs: EditorInputs = {
    value,
    readOnly: false,
    customPaper: false,
    companyName: 'Studio',
    organizationLogoUrl: '',
    usedInvoiceNumbers: [],
    currentUser: { email: 'ana@x.co' },
    onToast: vi.fn(),
    // Answers like a server that stores the template exactly as typed. Tests of trimming or of a
    // delayed answer replace it.
    onSave: async ({ typed }) => typed,
    onMatchSample: async () => null,
    onDeleteAttachment: vi.fn(async () => {}),
    ...given,
  };
  // The editor starts from the plain `value` even when `given` overrides `value`. A test that
  // needs another stored template hands the inputs to the component, or calls `createEditor`
  // itself.
  return [createEditor(value), inputs] as const;
}

// All three operations delete unsaved uploads, so they share one scenario: an upload is being
// saved when the operation takes it out of the draft.
it.each<[string, typeof discardTemplateChanges]>([
  ['removing', (editor, inputs) => removeDefaultAttachment(editor, inputs, '7')],
  ['discarding', discardTemplateChanges],
  ['resetting', resetToRecommendedDefaults],
])('%s during a save deletes no file of the saved template, and later edits stay', async (_, act) => {
  const answer = deferred<void>();
  const [editor, inputs] = open({ onSave: ({ typed }) => answer.promise.then(() => typed) });
  patchDraft(editor, { defaultAttachments: [upload('7')] });
  // Not awaited, because `answer` is resolved further down and waiting here would hang.
  // `saveTemplate` runs synchronously up to `onSave`, so `saving` already holds file 7 when the
  // operation starts.
  const saved = saveTemplate(editor, inputs);
  await act(editor, inputs);
  patchDraft(editor, { footerText: 'Later' });
  answer.resolve();
  await saved;
  // File 7 is not in `saved` while the operation runs. Without the look at `saving` it would count
  // as an unsaved upload, and its file would be gone although the template being stored refers to
  // it.
  expect(inputs.onDeleteAttachment).not.toHaveBeenCalled();
  // When the answer arrives, the draft is compared with what was sent. The new footer differs and
  // stays, while `saved` becomes the server's answer with file 7 in it.
  expect(editor.getState()).toMatchObject({
    draft: { footerText: 'Later' },
    saved: { defaultAttachments: [upload('7')] },
  });
});

it('saves although invoices have taken the next number meanwhile, but not a taken number that was typed', async () => {
  const { numberPrefix, nextNumber } = value;
  // Both the unchanged next number and number 7 are taken, so the two halves of the test differ in
  // whether the numbering was edited.
  const [editor, inputs] = open({ usedInvoiceNumbers: [numberPrefix + nextNumber, `${numberPrefix}7`] });
  patchDraft(editor, { nextNumber: 7 });
  await requestTemplateSave(editor, inputs);
  // A null review alone could also mean that nothing had to be confirmed. It is the contrast with
  // the second attempt that shows the typed 7 was stopped by validation.
  expect(editor.getState().review).toBeNull();
  patchDraft(editor, { nextNumber, emailSubject: 'Your invoice' });
  await requestTemplateSave(editor, inputs);
  // The confirmation opens after validation has passed, so one line here proves that the taken but
  // unchanged number was let through. The line comes from the e-mail subject.
  expect(editor.getState().review).toHaveLength(1);
});

it('takes what a colleague has changed into a draft with other edits, and remembers what stood there', () => {
  const [editor] = open();
  patchDraft(editor, { footerText: 'Mine' });
  // Both footers differ from the original, and the number differs on the colleague's side alone.
  // The conflict thus keeps 'Mine' in the draft, while 1007 goes into both copies.
  takeSaved(editor, { ...value, footerText: 'Theirs', nextNumber: 1007 });
  const { draft, saved } = editor.getState();
  expect(draft).toMatchObject({ footerText: 'Mine', nextNumber: 1007 });
  // `saved` keeps the original footer and not 'Theirs', since that is the text the person saw
  // before editing. The next save passes it on as `shown`, next to `typed`.
  expect(saved).toMatchObject({ footerText: value.footerText, nextNumber: 1007 });
});

it('has nothing unsaved once the server has trimmed what was typed', async () => {
  // The stored footer differs from the one sent: 'Thanks ' goes out and 'Thanks' comes back. Both
  // copies must take the answer, or the draft would differ from `saved` by one space and count as
  // unsaved.
  const [editor, inputs] = open({ onSave: async ({ typed }) => ({ ...typed, footerText: typed.footerText.trim() }) });
  patchDraft(editor, { footerText: 'Thanks ' });
  await saveTemplate(editor, inputs);
  expect(editor.getState().draft.footerText).toBe('Thanks');
  expect(isUnsaved(editor.getState(), inputs)).toBe(false);
});

it('calls no template saved whose layout was refused', async () => {
  const layout = { customPaper: true, paperDraftHtml: '<p>{{invoice_total}}</p>' };
  // The settings are stored by the default `onSave`, and then the layout is refused. The success
  // notice comes after both steps, so the rejection skips it.
  const [editor, inputs] = open({ ...layout, onSavePaper: () => Promise.reject() });
  await saveTemplate(editor, inputs);
  expect(inputs.onToast).not.toHaveBeenCalled();
});

// The non-empty layout draft counts as pending in both rows. What decides is `readOnly`: a person
// who may only look is not held back on leaving.
it.each([
  [false, true],
  [true, false],
])('with readOnly %s, a layout that was never saved has the person asked before they leave: %s', (readOnly, asks) => {
  render(<InvoiceTemplateEditor {...open({ readOnly, customPaper: true, paperDraftHtml: '<p></p>' })[1]} />);
  expect(hasUnsaved()).toBe(asks);
});

it('shows the totals of an unreadable tax rate as unknown, and keeps its text until it is corrected', async () => {
  const onSave = vi.fn(async ({ typed }: TemplateEdits) => typed);
  render(<InvoiceTemplateEditor {...open({ onSave, value: { ...value, taxEnabled: true } })[1]} />);
  const rate = screen.getByLabelText<HTMLInputElement>('Tax rate');
  // Clearing has to finish before typing begins, or the new text would be mixed with the old rate.
  const type = (text: string) => userEvent.clear(rate).then(() => userEvent.type(rate, text));
  // Two decimal points make the text unreadable as a number.
  await type('8.25.1');
  const totals = screen.getByRole('region', { name: 'Totals' });
  expect(totals.textContent).toContain('Total due —');
  await userEvent.click(screen.getByRole('button', { name: 'Save changes' }));
  // The field still shows the typed text and `onSave` was not called, so the bad rate is neither
  // replaced nor sent.
  expect([rate.value, onSave.mock.calls.length]).toEqual(['8.25.1', 0]);
  await type('8,25');
  // A comma is accepted as the decimal sign. 8.25% of 4620 is 381.15, and 4620 + 381.15 gives
  // 5001.15.
  expect(totals.textContent).toContain('Total due $5,001.15');
});

it('saves an unticked discount and a tax exemption as such', async () => {
  const onSave = vi.fn(async ({ typed }: TemplateEdits) => typed);
  const stored = { ...value, showDiscountRow: true, discountRowPercent: 5, taxEnabled: true };
  render(<InvoiceTemplateEditor {...open({ onSave, value: stored })[1]} />);
  await userEvent.click(screen.getByLabelText('Show discount'));
  await userEvent.click(screen.getByLabelText('Tax exempt'));
  await userEvent.click(screen.getByRole('button', { name: 'Save changes' }));
  // The first click opens the confirmation, whose button has the same name as the one on the page,
  // so the search is limited to the dialog.
  await userEvent.click(within(screen.getByRole('dialog')).getByRole('button', { name: 'Save changes' }));
  // `toMatchObject` compares the length of arrays, so this also proves that `onSave` was called
  // exactly once.
  expect(onSave.mock.calls).toMatchObject([[{ typed: { showDiscountRow: false, taxEnabled: false } }]]);
});

it('saves reminders, payment link and copy as they were set, one reminder changed and the middle one deleted', async () => {
  const onSave = vi.fn(async ({ typed }: TemplateEdits) => typed);
  const stored: InvoiceTemplate = {
    ...value,
    automaticReminders: true,
    reminderSchedule: 'custom',
    customReminders: ['a', 'b', 'c'].map((id) => ({ id, timing: 'after_due', days: 7, message: id })),
    stopRemindersOn: ['payment_confirmed', 'disputed', 'promise_to_pay'],
    includePaymentLink: true,
    emailIncludePaymentLink: true,
  };
  render(<InvoiceTemplateEditor {...open({ onSave, value: stored })[1]} />);
  const second = within(screen.getByRole('group', { name: 'Reminder 2' }));
  await userEvent.click(second.getByRole('button', { name: 'Delete row' }));
  // Looked up after the deletion, because the groups are named by position and the remaining rows
  // are numbered anew.
  const first = within(screen.getByRole('group', { name: 'Reminder 1' }));
  // The text is added behind the stored 7, which makes 70 days.
  await userEvent.type(first.getByLabelText('Days'), '0');
  await userEvent.click(screen.getByLabelText('Invoice is disputed'));
  // One switch governs two fields: the expected result has both `includePaymentLink` and
  // `emailIncludePaymentLink` off.
  await userEvent.click(screen.getByRole('switch', { name: 'Include payment link' }));
  await userEvent.click(screen.getByRole('tab', { name: 'Email preview' }));
  await userEvent.click(screen.getByLabelText('Send me a copy'));
  // No dialog is answered here, so these changes have to be saved without a confirmation.
  await userEvent.click(screen.getByRole('button', { name: 'Save changes' }));
  // The ids 'a' and 'c' show that the middle row went, and that the change of days stayed with its
  // own reminder. `sendAsPdf` is listed to show that a neighbouring option was left alone.
  const typed = {
    customReminders: [
      { id: 'a', days: 70 },
      { id: 'c', days: 7 },
    ],
    stopRemindersOn: ['payment_confirmed', 'promise_to_pay'],
    includePaymentLink: false,
    emailIncludePaymentLink: false,
    sendMeACopy: !value.sendMeACopy,
    sendAsPdf: value.sendAsPdf,
  };
  expect(onSave.mock.calls).toMatchObject([[{ typed }]]);
  expect(await findBrokenFields()).toEqual([]);
});

it.each<[Partial<InvoiceTemplate>, string]>([
  [{ taxRate: 9 }, 'Tax: 9%'],
  [{ discountRowPercent: 9 }, 'Discount row: 9%'],
  [{ currency: 'EUR' }, 'Currency: USD → EUR'],
  [{ paymentTerms: 'net_60' }, 'Payment terms: Net 30 → Net 60'],
])('asks before it saves %j', async (fields, line) => {
  const [, inputs] = open();
  // Tax and discount are already on in the starting template, so a row changes a rate and not a
  // switch. The editor from `open` is ignored, as it starts from the plain `value`.
  const editor = createEditor({ ...value, taxEnabled: true, showDiscountRow: true });
  patchDraft(editor, fields);
  await requestTemplateSave(editor, inputs);
  // Full equality: a single edited field must not bring further lines into the confirmation.
  expect(editor.getState().review).toEqual([line]);
});

it('says that another currency changes nothing for the clients that have their own', async () => {
  render(<InvoiceTemplateEditor {...open()[1]} />);
  await userEvent.click(screen.getByLabelText('Currency'));
  await userEvent.click(screen.getByRole('option', { name: /EUR/ }));
  await userEvent.click(screen.getByRole('button', { name: 'Save changes' }));
  const dialog = screen.getByRole('dialog', { name: 'Confirm financial defaults' });
  // `getByText` throws when nothing matches, so the lookup is itself the assertion.
  within(dialog).getByText(/^Clients that have payment terms or a currency of their own keep them\./);
});

it('says where a custom column is added that no invoice fills it', async () => {
  render(<InvoiceTemplateEditor {...open()[1]} />);
  const add = screen.getByRole('button', { name: '+ Add custom column' });
  // The hint must directly follow the element around the button, so moving either of them in the
  // markup breaks this check.
  expect(add.parentElement?.nextElementSibling?.textContent).toMatch(/^A custom column stays empty/);
  expect(await findBrokenFields()).toEqual([]);
});

it('takes one file off the invoices, and brings it back when that is discarded', async () => {
  // Both files belong to the stored template. Removing one therefore changes the draft alone, and
  // discarding can bring it back.
  const stored = { ...value, defaultAttachments: [upload('7'), upload('8')] };
  render(<InvoiceTemplateEditor {...open({ value: stored })[1]} />);
  await userEvent.click(screen.getByRole('button', { name: 'Remove 7.pdf' }));
  screen.getByText('8.pdf');
  expect(screen.queryByText('7.pdf')).toBeNull();
  await userEvent.click(screen.getByRole('button', { name: 'Discard changes' }));
  // Discarding runs asynchronously, so the test waits for the name to reappear.
  await screen.findByText('7.pdf');
});

it('keeps an upload whose file could not be deleted on discarding', async () => {
  // The id arrives as the number 8, converted from the string '8' of the attachment.
  const [editor, inputs] = open({ onDeleteAttachment: (id) => (id === 8 ? Promise.reject() : Promise.resolve()) });
  patchDraft(editor, { currency: 'EUR', defaultAttachments: [upload('7'), upload('8')] });
  await discardTemplateChanges(editor, inputs);
  // File 7 was deleted and leaves the draft. File 8 still exists, so it stays listed and can be
  // removed later, while the currency returns to the saved one.
  expect(editor.getState().draft).toMatchObject({ currency: 'USD', defaultAttachments: [upload('8')] });
  expect(inputs.onToast).toHaveBeenCalledWith('The file could not be removed');
});

it('resets the defaults without touching the address, the logo and the mailbox of the organization', async () => {
  const staying = {
    companyCity: 'Oslo',
    logoUrl: '/logo.png',
    sendFrom: { via: 'gmail', gmailSenderName: 'Ana', gmailSenderEmail: 'ana@x.co', gmailSenderReady: true },
  } as const;
  const [editor, inputs] = open();
  patchDraft(editor, { ...staying, footerText: 'Mine' });
  await resetToRecommendedDefaults(editor, inputs);
  // `value` was built from the same company name and e-mail as the inputs hold, so it equals the
  // recommended defaults. The edited footer is gone and the three kept fields remain.
  expect(editor.getState().draft).toEqual({ ...value, ...staying });
});

it('refuses the file that would make the e-mail too large', async () => {
  const [editor, inputs] = open({ onUploadAttachment: async ({ size }) => ({ ...upload('7'), size }) });
  // The cast is enough because the size check and the stubbed upload read nothing but `size`. In
  // base64, 31,457,280 bytes become 41,943,040, which fits below the limit of 52,428,800 once but
  // not twice.
  const file = { size: 31_457_280 } as File;
  await addDefaultAttachments(editor, inputs, [file, file]);
  expect(editor.getState().draft.defaultAttachments).toHaveLength(1);
  expect(inputs.onToast).toHaveBeenCalledWith('These files would make the email too large');
});

it('adds the other files when one of three could not be uploaded, and removes one alone', async () => {
  // The middle file fails, which shows that the loop goes on after a failure and keeps the order
  // of the others.
  const onUploadAttachment = async ({ name }: File) => (name === 'b' ? Promise.reject() : upload(name));
  const [editor, inputs] = open({ onUploadAttachment });
  await addDefaultAttachments(
    editor,
    inputs,
    ['a', 'b', 'c'].map((name) => new File(['x'], name)),
  );
  expect(editor.getState().draft.defaultAttachments).toEqual([upload('a'), upload('c')]);
  await removeDefaultAttachment(editor, inputs, 'a');
  expect(editor.getState().draft.defaultAttachments).toEqual([upload('c')]);
});

// The rows cover columns the sample lacks, a blank custom column that is dropped beside one that
// is trimmed, hidden regions, a match that changes nothing, and no match at all.
it.each([
  [{ columns: ['description', 'amount'] }, ['QTY column hidden', 'PRICE column hidden', 'SKU column hidden']],
  [{ tax_rate: 7, extra_columns: [' Site ', ''] }, ['Tax: 7%', 'Custom columns: Site']],
  [{ show_logo: false, show_ship_to: false }, ['Logo hidden', 'Ship-to hidden']],
  [{ layout_style: 'fancy', currency: 'USD' }, ['The sample matched fields you already had.']],
  [null, ['The sample could not be matched.']],
])('tells what the match %j changed', async (match, lines) => {
  expect(await matchTemplateSample(...open({ customPaper: true, onMatchSample: async () => match }), {})).toEqual(
    lines,
  );
});

it('moves a column behind its target to the right, and before it to the left', () => {
  // Dropping on a target to the right puts the column behind it, so it can become the last one.
  // The next line checks the other direction, where it lands before the target and can become the
  // first.
  expect(withColumnMoved(value.lineItemColumns, 'col-qty', 'col-amount').at(-1)?.kind).toBe('qty');
  expect(withColumnMoved(value.lineItemColumns, 'col-amount', 'col-sku')[0]?.kind).toBe('amount');
});

it('takes the discount off before the tax', () => {
  // 5% of 4620 is 231, which leaves 4389. The tax on that is 362.0925, rounded to 362.09, whereas
  // tax taken before the discount would be 381.15.
  const totals = sampleTotals({ ...value, showDiscountRow: true, discountRowPercent: 5, taxEnabled: true });
  expect(totals).toEqual({ discount: 231, tax: 362.09, total: 4751.09 });
});

it('takes only the hidden regions out of a layout', () => {
  const regions = ['tax', 'note', 'discount'].map((id) => `<p data-region="${id}">${id}</p>`);
  // 'note' stands between the two removed regions, so its exact markup must survive the parsing
  // and writing back.
  expect(removeHiddenRegions(regions.join(''), ['tax', 'discount'])).toBe(regions[1]);
});

// The rows cover, in order: scripts and handlers, a note with special characters and a placeholder
// of its own, placeholders without a value, an address block that holds just a heading, and one
// whose placeholder already brings the address.
it.each([
  ['<p onclick="x()">a</p><script>x()</script>', '<p>a</p>'],
  ['{{note}}', '$&amp; &lt;b&gt; Orvik North America'],
  ['{{ customer_name }} {{constructor}}', 'Sample Sample'],
  ['<p data-region="bill_to">To</p>', '<p data-region="bill_to">To<br>410 Alder Street<br>Portland, OR 97204</p>'],
  [
    '<p data-region="bill_to">{{bill_to_address}}</p>',
    '<p data-region="bill_to">410 Alder Street<br>Portland, OR 97204</p>',
  ],
])('fills the layout %s', (layout, filled) => {
  // `$&` has a special meaning in a replacement string, `<b>` must appear as text, and the nested
  // placeholder needs the second filling pass.
  const values = paperPreviewValues({ ...value, defaultNote: '$& <b> {{customer_name}}' }, '');
  // The preview begins with a style block of its own, so the part behind its closing tag is the
  // filled layout.
  expect(renderPaperPreview(layout, values).split('</style>')[1]).toBe(filled);
});
