import type { ShowNotice } from '../kit/pop-ups/Notice';
import { leavePage } from '../lib/device/leave-page';
import type { TokenGetter } from '../lib/requests/api';
import { pageOnThisOrigin } from '../lib/untrusted/token-link';
import { LinkedRecordName } from '../records/LinkedRecordName';
import type { PlatformBill } from '../state/bill';

/** The inputs that the list, a pending request and a bill's page have in common. */
export type BillScreenProps = {
  getToken: TokenGetter;
  /** The person sees only their own bills. */
  asVendor?: boolean;
  onToast: ShowNotice;
  onOpenCompany?: (id: string) => void;
  onOpenWork?: (id: string) => void;
};

export const hasWork = ({ workName }: PlatformBill) => workName !== '' && workName !== '—';

/** Leaves the workspace for the page behind a bill link. */
export const openBillLink = (link: string) => leavePage(pageOnThisOrigin(link, '/bill/'));

type NameProps = { bill: PlatformBill; onOpen?: (id: string) => void; className?: string };

export const VendorName = ({ bill: { supplierName, supplierId }, onOpen, className }: NameProps) => (
  <LinkedRecordName
    label={supplierName}
    onOpen={supplierId && onOpen ? () => onOpen(supplierId) : undefined}
    className={className}
  />
);

export const WorkName = ({ bill: { workName, workId }, onOpen, className }: NameProps) => (
  <LinkedRecordName
    label={workName}
    onOpen={workId && onOpen ? () => onOpen(workId) : undefined}
    className={className}
  />
);
