import { useState } from 'react';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError, TextArea } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { AiExtractReading, FailedState, LoadingState } from '../../kit/states';
import { isApiConfigured } from '../../lib/build-settings';
import { templateNameOf } from '../../templates/invoice-template-list';
import { invoiceNumberPreview } from '../../templates/template-rules';
import { invoiceLinesToApi } from '../invoice-payload';
import { AccountSelect, CustomerFields, PaymentLinks } from './customer/CustomerFields';
import type { Editor, InvoiceEditorProps } from './editor';
import { InvoiceFields } from './InvoiceFields';
import { submitButtonLabel } from './invoice-form';
import { billDiscountPercent, haveOwnRates, invoiceTotals } from './lines/invoice-lines';
import { LineTable } from './lines/LineTable';
import { type ReadingProgress, ReadingSection } from './ReadingSection';
import { SupportingFiles } from './SupportingFiles';
import { NO_CUSTOMER, NO_CUSTOMER_TO_REPEAT } from './save-live';
import { AmountDue, TotalsBox } from './TotalsBox';
import { useEditor } from './use-editor';

/** The number that an invoice has, or else the one that it is going to get. */
function numberOf({ host, invoiceId, settings: { invoice, template } }: Editor) {
  if (invoiceId !== null) return invoice?.number || 'Draft';
  const { numberPrefix, nextNumber } = host.data.invoiceTemplate;
  return invoiceNumberPreview(template?.number_prefix ?? numberPrefix, template?.next_number ?? nextNumber);
}

function submitLabelOf({ works, form, invoiceId, settings }: Editor, total: number) {
  const { isChainOn } = settings;
  const template = invoiceId === null ? settings.template : undefined;
  const workAsks = works.find(({ id }) => id === form.workId)?.askForApproval;
  return isApiConfigured ? submitButtonLabel({ workAsks, isChainOn, template }, total) : 'Submit for approval';
}

/** The dialog in which an invoice is written. Give it a new `key` for another invoice. */
export function InvoiceEditor(props: InvoiceEditorProps) {
  const { editor, doc, lines, error, isUnsaved, saveInvoice } = useEditor(props);
  const { form, settings, busy, change, setLines } = editor;
  const [reading, setReading] = useState<ReadingProgress | null>(null);
  const isSaved = editor.invoiceId !== null;
  const isAwaited = isSaved && !settings.invoice;
  const number = numberOf(editor);
  // The customer may have been chosen since, or found in a document.
  const isPutRight = form.companyId !== '' && (error === NO_CUSTOMER || error === NO_CUSTOMER_TO_REPEAT);
  const totals = invoiceTotals(
    invoiceLinesToApi(lines, form.taxExempt, form.taxRate),
    billDiscountPercent(form.showDiscount, form.discountPercent),
  );

  const footer = (
    <>
      <div className="grid w-full gap-2 empty:hidden">
        <FormError>{!isPutRight && error}</FormError>
        {settings.error && (
          <FormError>
            {settings.error}{' '}
            <LinkButton className="ml-1" onClick={settings.retry}>
              Try again
            </LinkButton>
          </FormError>
        )}
      </div>
      {!isAwaited && (
        <AmountDue
          editor={editor}
          total={totals.total}
          className="mr-auto self-center text-lg max-sm:w-full lg:hidden"
        />
      )}
      <SecondaryButton className="max-sm:flex-1" disabled={busy || settings.isGated} onClick={() => saveInvoice(false)}>
        Save draft
      </SecondaryButton>
      <PrimaryButton
        className="max-sm:flex-1"
        busy={busy}
        disabled={!form.companyId || settings.isGated || settings.lacksAccount}
        onClick={() => saveInvoice(true)}
      >
        {busy ? 'Saving…' : submitLabelOf(editor, totals.total)}
      </PrimaryButton>
    </>
  );

  return (
    <Dialog
      size="full"
      title={isSaved ? number : doc?.issuedNumber || doc?.draftRef || 'New invoice'}
      detail={isSaved ? 'Changes save on this draft' : `Draft until you send · next number ${number}`}
      busy={busy}
      isUnsaved={isUnsaved}
      onClose={props.onClose}
      footer={!reading && footer}
    >
      {(reading || isAwaited) && (
        <div className="m-auto w-full max-w-md p-5">
          {reading ? <AiExtractReading {...reading} /> : <AwaitedInvoice editor={editor} />}
        </div>
      )}
      {/* The form is only hidden meanwhile, so that its sections keep what was typed and read. */}
      <div
        hidden={reading !== null || isAwaited}
        className="relative min-h-0 flex-1 overflow-y-auto overscroll-contain"
      >
        <fieldset disabled={busy} className="min-w-0 lg:absolute lg:inset-0 lg:flex lg:h-full">
          <div className="relative min-w-0 flex-1 divide-y divide-line px-5 *:py-5 lg:overflow-y-auto">
            <AccountSelect editor={editor} />
            {!props.editingInvoiceId && <ReadingSection editor={editor} lines={lines} onReading={setReading} />}
            <CustomerFields editor={editor} />
            <LineTable
              data={props.data}
              docId={doc?.invoiceId}
              lines={lines}
              hasOwnRates={haveOwnRates(lines)}
              currency={form.currency}
              taxExempt={form.taxExempt}
              taxRate={form.taxRate}
              setLines={setLines}
            />
            <TextArea
              label="Message on invoice"
              rows={3}
              placeholder="Thank you for your business."
              value={form.notes}
              onChange={({ target }) => change({ notes: target.value })}
            />
            <SupportingFiles editor={editor} />
          </div>
          <div className="flex shrink-0 flex-col border-line max-lg:border-t lg:w-88 lg:border-l xl:w-96">
            <div className="relative grid flex-1 grid-cols-1 content-start gap-4 p-5 lg:overflow-y-auto">
              <TemplateSelect editor={editor} />
              <InvoiceFields editor={editor} number={number} />
              {settings.hasServerCustomer && <PaymentLinks editor={editor} />}
              {settings.areAccountsLoading && <p className="text-ink-3 text-xs">Loading accounts…</p>}
            </div>
            <div className="border-line border-t bg-sunken px-5 py-4">
              <TotalsBox editor={editor} totals={totals} />
            </div>
          </div>
        </fieldset>
      </div>
    </Dialog>
  );
}

function AwaitedInvoice({ editor: { settings } }: { editor: Editor }) {
  if (!settings.invoiceError) return <LoadingState label="Loading invoice…" />;
  return (
    <FailedState
      title="This invoice could not be loaded"
      why={settings.invoiceError}
      onRetry={settings.reloadInvoice}
    />
  );
}

const TemplateSelect = ({ editor: { settings, change } }: { editor: Editor }) =>
  settings.templates.length > 0 && (
    <SelectField
      label="Template"
      options={settings.templates.map((template) => ({
        value: String(template.id),
        label: `${templateNameOf(template)}${template.is_default ? ' (default)' : ''}`,
      }))}
      value={String(settings.templateId)}
      onChange={(value) => change({ templateId: Number(value) })}
    />
  );
