import type { Workspace } from '../state';

export type BillDialogRequest = {
  /** The person logs the bill themselves. */
  own?: boolean;
  workId?: string;
  vendorId?: string;
  seedFiles?: File[];
  /** Whether the workspace goes to the bills once the request exists. */
  openBills?: boolean;
};

export const openRequestBill = (w: Workspace, billRequestDialog: BillDialogRequest) =>
  w.setState({ billRequestDialog });
