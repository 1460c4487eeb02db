/*
 * Reads and writes companies and their contacts over the API. Single reads and patches pass their
 * answers through `companyOf` or `contactOf`, which fill in missing fields. Creates and patches
 * also hand the write helpers a `read` for the current state, and creates add `isLike`, which
 * tells whether a listed row matches what was sent.
 */
import { apiGet, type TokenGetter } from '../lib/requests/api';
import { holds } from '../lib/requests/holds';
import { apiChange, apiCreate, apiRemove, rowOf } from '../lib/requests/writes';
import { accessSaver } from '../records/sharing/access-api';
import type { CompanyType } from '../state/company';
import {
  type ApiCompany,
  type ApiContact,
  type CompanyAnswer,
  type ContactAnswer,
  companyOf,
  contactOf,
  listAllContacts,
  listCompanies,
} from './company-list';

/**
 * The omitted fields can't be sent through this type; sharing goes through `putCompanyAccess`
 * instead.
 */
type CompanyBody = Partial<Omit<ApiCompany, 'id' | 'access' | 'visibility' | 'owner_name' | 'can_delete'>>;
type ContactBody = Partial<Omit<ApiContact, 'id' | 'company_id'>>;

export const getCompany = async (id: number, getToken: TokenGetter) =>
  companyOf(await apiGet<CompanyAnswer>(`/companies/${id}`, getToken));
export const createCompany = (
  body: CompanyBody & { name: string; type: CompanyType; contact_email?: string },
  getToken: TokenGetter,
) =>
  apiCreate('/companies', body, getToken, {
    read: () => listCompanies(getToken),
    // The list read above covers all types, so a client and a vendor of the same name are told
    // apart by `type`.
    isLike: (row) => holds(row, { name: body.name, type: body.type }),
  });
/** Changes only the fields that it is given. */
export const patchCompany = (id: number, body: CompanyBody, getToken: TokenGetter) =>
  apiChange('PATCH', `/companies/${id}`, body, getToken, { read: () => getCompany(id, getToken) }).then(companyOf);
export const deleteCompany = (id: number, getToken: TokenGetter) => apiRemove(`/companies/${id}`, getToken);
export const putCompanyAccess = accessSaver('/companies');

export const listContacts = async (companyId: number, getToken: TokenGetter) =>
  (await apiGet<ContactAnswer[]>(`/companies/${companyId}/contacts`, getToken)).map(contactOf);
/** Contacts that one press adds have the same `batch`. */
export const createContact = (companyId: number, body: ContactBody, getToken: TokenGetter, batch?: object) =>
  apiCreate(`/companies/${companyId}/contacts`, body, getToken, {
    read: () => listContacts(companyId, getToken),
    isLike: (row) => holds(row.name, body.name) && holds(row.email.toLowerCase(), body.email?.toLowerCase()),
    batch,
  }).then(contactOf);
export const patchContact = (id: number, body: ContactBody, getToken: TokenGetter) =>
  apiChange('PATCH', `/contacts/${id}`, body, getToken, {
    // A patch knows only the contact's id and not its company, so the row is picked from the list
    // of all contacts.
    read: async () => rowOf(await listAllContacts(getToken), id),
  }).then(contactOf);
