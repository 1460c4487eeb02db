import type { PlatformCompany } from '../state/company';
import type { AccessPatch } from '../state/sharing';

/**
 * What the screens of companies ask of the workspace around them; what is absent is not offered. Whatever gives a
 * promise rejects when the server refuses it: the screen that asked then says why.
 */
export type CompanyActions = {
  onOpen: (id: string | null) => void;
  /** The server's companies or contacts are not what they were; the company is as it has just answered. */
  onChanged: (company?: PlatformCompany) => void;
  onSaveAccess?: (id: string, patch: AccessPatch) => Promise<unknown>;
  onSaveActive?: (id: string, isActive: boolean) => Promise<unknown>;
  onSaveContractor?: (id: string, isContractor: boolean) => Promise<unknown>;
  onDelete?: (id: string) => Promise<unknown>;
  /** For companies of the sample workspace. */
  onSaveDetails?: (id: string, changes: Partial<PlatformCompany>) => void;
  onAddComment?: (companyId: string, body: string) => Promise<unknown>;
  onEditComment?: (commentId: number, body: string) => Promise<unknown>;
  onDeleteComment?: (commentId: number) => Promise<unknown>;
};
