import { GhostButton, PrimaryButton } from '../../kit/Button';
import { IconTile } from '../../kit/IconTile';
import { FileTextIcon } from '../../kit/icons';
import { Drawer } from '../../kit/pop-ups/Drawer';
import { StatusPill } from '../../kit/StatusPill';
import { Surface } from '../../kit/Surface';
import { formatMoney } from '../../lib/formats/money';
import { pluralize } from '../../lib/formats/plural';
import type { InboxItem } from '../../state/data';

type InboxDrawerProps = { open: boolean; items: InboxItem[]; onClose: () => void; onProcess: (id: string) => void };

const TYPE_LABELS: Record<string, string> = { customer_po: 'Customer PO', supplier_bill: 'Supplier Bill' };

const Fact = ({ name, value }: { name: string; value: string }) => (
  <p className="text-ink-3">
    {name} <span className="figures text-ink">{value}</span>
  </p>
);

/** The uploaded and forwarded documents that wait to be processed. */
export function InboxDrawer({ open, items, onClose, onProcess }: InboxDrawerProps) {
  const waiting = items.filter(({ status }) => status === 'unprocessed');
  const subtitle = waiting.length > 0 ? `${pluralize(waiting.length, 'document')} to process` : 'Queue clear';
  return (
    <Drawer open={open} title="Inbox" subtitle={subtitle} closeLabel="Close inbox" onClose={onClose}>
      {waiting.length === 0 && (
        <div className="py-12 text-center">
          <IconTile tone="slate" size="lg">
            <FileTextIcon size={22} />
          </IconTile>
          <p className="mt-3 font-semibold text-base">Nothing to process</p>
          <p className="mt-1 text-ink-2">Uploaded bills, customer POs, and forwarded emails land here.</p>
        </div>
      )}
      {waiting.map((item) => (
        <Surface key={item.id} className="mb-3 space-y-1 p-4 [overflow-wrap:anywhere]">
          <div className="flex items-start justify-between gap-3 pb-1">
            <div className="min-w-0">
              <h3 className="truncate font-medium">{item.fileName}</h3>
              <p className="text-ink-3 text-xs">{item.at}</p>
            </div>
            <StatusPill tone="ai">{TYPE_LABELS[item.detectedType] ?? 'Document'}</StatusPill>
          </div>
          <Fact name="Company" value={item.companyName} />
          {typeof item.amount === 'number' && <Fact name="Amount" value={formatMoney(item.amount)} />}
          {item.likelyMatch && <Fact name="Likely match" value={item.likelyMatch} />}
          <p className="pt-1 text-ink-2">{item.aiSummary}</p>
          <div className="flex flex-wrap gap-2 pt-2">
            <PrimaryButton onClick={() => onProcess(item.id)}>{item.primaryAction}</PrimaryButton>
            <GhostButton onClick={onClose}>Later</GhostButton>
          </div>
        </Surface>
      ))}
    </Drawer>
  );
}
