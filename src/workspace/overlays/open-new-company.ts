import type { Audience } from '../../companies/company-rules';
import type { CompanyForm } from '../../company-screens/create/company-form';
import type { Workspace } from '../state';

export type NewCompanyRequest = {
  /** A new id starts a fresh dialog, also while one is open. */
  id: number;
  /** The dialog starts with a vendor for "vendors", otherwise with a client. */
  audience?: Audience;
  seedContractFile?: File;
  /** A form that the server refused, to be corrected and sent again. `attempt` stays the same until it is accepted. */
  refused?: { form: CompanyForm; why: string; attempt: object };
};

let lastId = 0;

/** Opens the new-company dialog. Offer it only to people who may manage companies. */
export const openNewCompany = (w: Workspace, request: Omit<NewCompanyRequest, 'id'>) =>
  w.setState({ newCompany: { ...request, id: ++lastId } });
