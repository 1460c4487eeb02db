import type { PlatformCompany, PlatformContact } from '../state/company';
import type { ArProfile } from '../state/ledger';
import type { AccessPatch } from '../state/sharing';
import type { CompanyRecords } from './detail/company-records';

/** The tabs under a company's overview. */
export type ActivityTab = 'work' | 'financials' | 'documents';

/**
 * Callbacks from the company screens to the workspace. An absent callback hides its control. Promises reject when the
 * server refuses, and the calling screen shows the error.
 */
export type CompanyActions = {
  onOpen: (id: string | null, tab?: ActivityTab) => void;
  onTab?: (tab: ActivityTab) => void;
  /** Opens the dialog that creates a company. */
  onCreate?: () => void;
  /** Called after companies changed on the server, with the returned company if there is one. */
  onLiveCompaniesChanged: (company?: PlatformCompany) => void;
  onContactSaved: (contact: PlatformContact) => void;
  onSaveAccess?: (id: string, patch: AccessPatch) => Promise<unknown>;
  onSaveActive?: (id: string, isActive: boolean) => Promise<unknown>;
  onSaveContractor?: (id: string, isContractor: boolean) => Promise<unknown>;
  /** Deletes a company and what belongs to it, unless that is more than the records that were `shown`. */
  onDelete?: (id: string, shown: CompanyRecords) => Promise<unknown>;
  /** Saves a company of the sample workspace. */
  onSaveDetails?: (id: string, changes: Partial<PlatformCompany>) => void;
  onDocumentsChanged?: () => void;
  onVendorInvited?: () => void;
  onCreateWork?: () => void;
  onOpenWork?: (id: string) => void;
  onOpenInvoice?: (id: string) => void;
  onOpenBill?: (id: string) => void;
  onRequestBill?: (vendorId: string) => void;
  onSendOwnBill?: (vendorId: string) => void;
  onOpenDocument?: (fileId: number) => void;
  /** Saves a client's billing defaults in the simulated ledger. No control calls it. */
  onSaveArProfile?: (profile: ArProfile) => Promise<unknown>;
  onAddComment?: (companyId: string, body: string) => Promise<unknown>;
  onEditComment?: (commentId: number, body: string) => Promise<unknown>;
  onDeleteComment?: (commentId: number) => Promise<unknown>;
};
