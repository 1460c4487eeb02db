import { type ReactNode, useState } from 'react';
import { DeleteButton, LinkButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { type PillTone, StatusPill } from '../../kit/StatusPill';
import { Surface } from '../../kit/Surface';
import { type Tab, Tabs } from '../../kit/Tabs';
import type { Load } from '../../kit/use-load';
import { DetailHeader } from '../../records/page/DetailHeader';
import { DocumentColumn } from '../../records/page/DetailSplitShell';
import { formatInvoiceMoney } from '../../state/currencies';
import { leftOf } from '../../state/left-to-pay';
import { INVOICE_ROW_STATUS } from '../invoice-list';
import { InvoiceActivityTimeline, InvoiceProcessingNotice, InvoiceProgressTracker } from './history-panels';
import { InvoiceFilesTab } from './InvoiceFilesTab';
import { InvoicePaperPreview } from './InvoicePaperPreview';
import { confirmDeleteInvoice, type Detail, openInvoicePdf } from './invoice-actions';
import { isOpen } from './invoice-facts';

/** The inputs of each of the three views. */
export type ViewProps = { detail: Detail; backLabel: string; loadError: string | null; paper: Load<string> };

type InvoicePageProps = ViewProps & {
  title: string;
  tone: PillTone;
  ownerRow: ReactNode;
  actions: ReactNode;
  /** Content shown below the timeline. */
  activityFooter: ReactNode;
  reminders?: { count?: number; body: ReactNode };
};

/** The layout of a draft and of an issued invoice. Below 1280 px the total and the actions stand above the paper. */
export function InvoicePage(props: InvoicePageProps) {
  const { detail, backLabel, loadError, title, tone, ownerRow, paper, actions, activityFooter, reminders } = props;
  const { invoice } = detail;
  const [tab, setTab] = useState('activity');
  const status = INVOICE_ROW_STATUS[invoice.status];
  const left = isOpen(invoice) && leftOf(invoice.total, detail.balance, invoice.currency);
  const fileName = `${title}.pdf`;
  const download = () => openInvoicePdf(detail, 'save');
  const tabs: Tab[] = [
    { id: 'activity', label: 'Activity' },
    ...(reminders ? [{ id: 'reminders', label: 'Reminders', count: reminders.count }] : []),
    { id: 'files', label: 'Files' },
    { id: 'comments', label: 'Comments' },
  ];
  return (
    <div>
      <DetailHeader
        backLabel={backLabel}
        title={title}
        onBack={detail.onBack}
        badge={status && <StatusPill tone={tone}>{status}</StatusPill>}
        subtitle={invoice.company_name}
      >
        {ownerRow}
      </DetailHeader>
      <ErrorLine detail={detail} loadError={loadError} />
      <div className="grid grid-cols-1 items-start gap-4 md:mt-3 xl:grid-cols-[minmax(0,1fr)_340px]">
        <section aria-label="Details" className="xl:sticky xl:top-0 xl:order-last">
          <Surface className="max-md:rounded-none max-md:border-x-0 max-md:border-t-0 xl:max-h-[calc(100dvh-9.5rem)] xl:overflow-y-auto">
            <div className="grid grid-cols-1 gap-4 p-4 pb-2">
              <div className="figures">
                <p className="font-semibold text-2xl">{formatInvoiceMoney(invoice.total, invoice.currency)}</p>
                {left && <p className="text-ink-2">{left}</p>}
                {invoice.due_date && <p className="text-ink-2">Due {invoice.due_date}</p>}
              </div>
              {actions}
              <InvoiceProgressTracker invoice={invoice} />
              <InvoiceProcessingNotice invoice={invoice} />
            </div>
            <Tabs label="Details" tabs={tabs} active={tab} onTab={setTab} />
            <div role="tabpanel" aria-label={tabs.find(({ id }) => id === tab)?.label} className="space-y-5 p-4">
              {tab === 'activity' && <InvoiceActivityTimeline invoice={invoice} />}
              {tab === 'activity' && activityFooter}
              {tab === 'reminders' && reminders?.body}
              {tab === 'files' && <InvoiceFilesTab detail={detail} fileName={fileName} onDownload={download} />}
              {tab === 'comments' && <p className="text-ink-3">No comments.</p>}
            </div>
          </Surface>
        </section>
        <DocumentColumn
          docName={fileName}
          docNote="1 page"
          onDownload={download}
          preview={<InvoicePaperPreview paper={paper} />}
        />
      </div>
    </div>
  );
}

/** Why the last action or reload failed. */
export function ErrorLine({ detail, loadError }: Pick<ViewProps, 'detail' | 'loadError'>) {
  const text = detail.saving.error ?? loadError;
  return (
    text && (
      <div className="mt-2 max-md:m-3">
        <FormError>
          {text} {loadError && <LinkButton onClick={detail.reload}>Try again</LinkButton>}
        </FormError>
      </div>
    )
  );
}

export function DeleteInvoiceButton({ detail, size }: { detail: Detail; size?: 'sm' }) {
  const { busy, busyWith } = detail.saving;
  return (
    <DeleteButton
      size={size}
      className="max-md:tap"
      busy={busyWith === 'delete'}
      disabled={busy}
      onClick={() => confirmDeleteInvoice(detail)}
    />
  );
}

/** Buttons in two columns. A last button without a neighbour takes the whole row. */
export const ActionGrid = ({ children }: { children: ReactNode }) => (
  <div className="grid grid-cols-2 gap-2 *:odd:last:col-span-2 empty:hidden max-md:*:h-10">{children}</div>
);
