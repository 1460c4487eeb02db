import { formatMoneyExact } from '../../lib/formats/money';
import { DocPreviewFrame } from '../../records/page/DocPreviewFrame';
import type { PlatformBill } from '../../state/bill';
import { VendorName } from '../bill-screen';

const LABEL = 'caps text-paper-ink/70';

const Lines = ({ lines = [] }: { lines?: string[] }) => <p className="whitespace-pre-line">{lines.join('\n')}</p>;

/** The vendor's invoice as a sheet of paper. */
export function BillPaper({ bill, onOpenCompany }: { bill: PlatformBill; onOpenCompany?: (id: string) => void }) {
  const { supplierName, contactName, issuedDate, dueDate, amount } = bill;
  const lines = bill.lines?.length ? bill.lines : [{ id: '', description: bill.description || bill.workName, amount }];
  const notes = bill.notes?.trim();
  return (
    <DocPreviewFrame>
      <div className="figures grid grid-cols-2 gap-x-6 gap-y-8 [overflow-wrap:anywhere]">
        <div>
          <VendorName bill={bill} onOpen={onOpenCompany} className="font-semibold text-lg" />
          {contactName && contactName !== supplierName && <p>{contactName}</p>}
          <Lines lines={bill.supplierAddress} />
        </div>
        <div className="text-right">
          <p className={LABEL}>Invoice</p>
          <p className="font-semibold text-lg">{bill.number}</p>
          {issuedDate && <p>Issued {issuedDate}</p>}
          {dueDate && dueDate !== '—' && <p>Due {dueDate}</p>}
        </div>
        {['Bill to', 'Ship to'].map((label) => (
          <div key={label}>
            <p className={LABEL}>{label}</p>
            <p className="mt-1 font-medium">{bill.organizationName || '—'}</p>
            <Lines lines={bill.organizationAddress} />
          </div>
        ))}
        <table className="col-span-2 w-full [&_tr>*:last-child]:whitespace-nowrap [&_tr>*:last-child]:pl-4 [&_tr>*:last-child]:text-right [&_tr>*]:py-2 [&_tr>*]:align-top">
          <thead>
            <tr className={`${LABEL} text-left`}>
              <th scope="col">Description</th>
              <th scope="col">Amount</th>
            </tr>
          </thead>
          <tbody className="divide-y divide-paper-line border-paper-line border-y">
            {lines.map((line) => (
              <tr key={line.id}>
                <td>{line.description || '—'}</td>
                <td>{formatMoneyExact(line.amount)}</td>
              </tr>
            ))}
          </tbody>
          <tfoot>
            <tr className="font-semibold text-base">
              <th scope="row" className="text-left font-semibold">
                Total
              </th>
              <td>{formatMoneyExact(amount)}</td>
            </tr>
          </tfoot>
        </table>
        {notes && (
          <div className="col-span-2">
            <p className={LABEL}>Notes</p>
            <p className="mt-1 whitespace-pre-wrap">{notes}</p>
          </div>
        )}
      </div>
    </DocPreviewFrame>
  );
}
