import { createCompany, createContact, patchCompany, putCompanyAccess } from '../../companies/company-api';
import { toPlatformCompany } from '../../companies/company-list';
import { type ClientTerms, isClient } from '../../companies/company-rules';
import type { TokenGetter } from '../../lib/requests/api';
import { ApiError } from '../../lib/requests/api-error';
import { createPurchaseRequest, purchaseRequestFromApi } from '../../purchasing/purchase-api';
import type { PlatformCompany } from '../../state/company';
import type { PlatformData } from '../../state/data';
import { isLiveId, liveNumber, liveNumberOrNull } from '../../state/ids';
import type { AccessGrant } from '../../state/sharing';
import { addCompany, addContact, JUST_NOW } from '../../state/updates';
import type { OfferOption, PlatformWork } from '../../state/work';
import { addWork, createWorkRecord } from '../../state/work-updates';
import { memberNumber } from '../../work/members';
import { createWork } from '../../work/work-api';
import { toPlatformWork } from '../../work/work-list';
import type { Attempts } from '../new-project/create-project';
import { toIsoDate } from './extract';
import { describedItems, type IntakeDraft, lineItemsTotal } from './intake-draft';
import { purchaseFor } from './map-text';

export type Server = {
  getToken: TokenGetter;
  attempts: Attempts;
  newClientTerms: ClientTerms;
  /** Called as soon as a company is stored, whatever becomes of the steps after that. */
  onCompany: (company: PlatformCompany) => void;
};

export const ownerIdOf = ({ owner }: IntakeDraft, { teamMembers }: PlatformData) =>
  teamMembers.find(({ name }) => name === owner)?.id;

function serverIdOf(id: string, otherwise: string) {
  if (!isLiveId(id)) throw new ApiError(422, otherwise);
  return liveNumber(id);
}

/** Creates a company, unless an earlier attempt of this dialog has created one of that name. */
async function companyIdFor(body: Parameters<typeof createCompany>[0], server: Server) {
  const { getToken, attempts, newClientTerms, onCompany } = server;
  if (attempts.client?.name !== body.name) {
    const company = await createCompany({ ...body, ...(isClient(body) && newClientTerms) }, getToken);
    attempts.client = { name: body.name, id: company.id };
    onCompany(toPlatformCompany(company));
  }
  return attempts.client.id;
}

const newCustomerOf = (draft: IntakeDraft) => (draft.createNewCompany ? draft.newCompanyName.trim() : '');

function quoteRecord(draft: IntakeDraft, customer: { id: string; name: string }, now: number): PlatformWork {
  const { notes, dueDate } = draft;
  const items = describedItems(draft);
  const value = lineItemsTotal(items) || (draft.amount ?? 0);
  const work = createWorkRecord({
    name: draft.title.trim() || 'Untitled quote',
    companyId: customer.id,
    companyName: customer.name,
    type: 'order',
    owner: draft.owner,
    value,
    dueDate,
    description: notes,
    stage: 'offer',
    skippedStages: ['request'],
  });
  const option: OfferOption = {
    id: `opt-${now}`,
    label: 'Quoted',
    items: items.map(({ description, qty, unitPrice }) => ({
      name: description.trim(),
      qty: qty || 1,
      customerUnit: unitPrice ?? 0,
      costUnit: 0,
    })),
    marginPct: 0,
    availability: 'Quoted',
    delivery: dueDate || 'TBD',
    confidence: 'Medium',
    reason: 'Created from smart intake',
  };
  return {
    ...work,
    nextAction: 'Share quote with customer',
    offer: { ...work.offer, options: items.length > 0 ? [option] : [] },
    request: {
      ...work.request,
      productsNeeded: option.items.map(({ name }) => name),
      quantity: draft.quantity || String(items[0]?.qty ?? ''),
      budget: value ? `$${value.toLocaleString()}` : '',
      targetDelivery: dueDate,
      aiUnderstanding: notes ? `Customer quote for ${customer.name}: ${notes}` : `New quote for ${customer.name}.`,
    },
  };
}

export async function createQuoteLive(draft: IntakeDraft, data: PlatformData, server: Server) {
  const newName = newCustomerOf(draft);
  const company_id = newName
    ? await companyIdFor({ name: newName, type: 'customer' }, server)
    : serverIdOf(draft.companyId, 'Choose a customer');
  server.attempts.startedAt ??= Date.now();
  const now = server.attempts.startedAt;
  const { name, type, value, stage, request, financials, ...work } = quoteRecord(
    draft,
    { id: '', name: newName || draft.companyName },
    now,
  );
  const body = {
    name,
    company_id,
    type,
    value,
    stage,
    request,
    financials,
    owner_user_id: memberNumber(ownerIdOf(draft, data)),
    next_action: work.nextAction,
    due_date: toIsoDate(draft.dueDate),
    skipped_stages: work.skippedStages,
    offer: { ...work.offer, id: `off-${now}`, workId: '' },
  };
  return toPlatformWork(await createWork(body, server.getToken));
}

export function createQuoteLocally(draft: IntakeDraft, before: PlatformData) {
  const chosen = newCustomerOf(draft) ? undefined : before.companies.find(({ id }) => id === draft.companyId);
  const { data, company } = chosen
    ? { data: before, company: chosen }
    : addCompany(before, { name: draft.newCompanyName.trim() || 'New customer', type: 'customer', owner: draft.owner });
  const now = Date.now();
  const work = quoteRecord(draft, company, now);
  if (draft.fileName) {
    const upload = {
      id: `doc-${now}`,
      workId: work.id,
      name: draft.fileName,
      type: 'Intake upload',
      date: JUST_NOW,
      sharedWith: ['internal'],
    };
    work.documents = [upload];
  }
  return { data: addWork(data, work), workId: work.id };
}

/** What the invoice editor starts with. */
export function invoiceRequestOf(draft: IntakeDraft, work: PlatformWork) {
  const amount = draft.amount || work.value;
  const lines = draft.lineItems
    .filter(({ description, unitPrice }) => description.trim() || unitPrice)
    .map(({ description, qty, unitPrice }) => ({
      description: description.trim() || 'Line item',
      qty: qty || 1,
      unitPrice: unitPrice || amount,
    }));
  return {
    companyId: work.companyId,
    workId: work.id,
    /** Without terms of its own, the invoice takes the customer's. */
    terms: draft.dueDate || undefined,
    notes: draft.notes || undefined,
    seedLines: lines.length > 0 ? lines : [{ description: draft.title || work.name, qty: 1, unitPrice: amount }],
  };
}
export type IntakeInvoiceRequest = ReturnType<typeof invoiceRequestOf>;

export async function createPurchaseRequestLive(draft: IntakeDraft, { getToken }: Server) {
  const body = {
    requester: draft.owner,
    supplier_id: serverIdOf(draft.supplierId, 'Choose a supplier'),
    description: draft.description || purchaseFor(draft.workName),
    estimated_cost: draft.amount ?? 0,
    reason: draft.reason || draft.notes,
    work_id: liveNumberOrNull(draft.workId),
    required_date: toIsoDate(draft.dueDate),
  };
  return purchaseRequestFromApi(await createPurchaseRequest(body, getToken));
}

export function samplePurchaseRequestOf(draft: IntakeDraft, { companies, works }: PlatformData) {
  const work = works.find(({ id }) => id === draft.workId) ?? works[0];
  return {
    requester: draft.owner,
    supplierId: draft.supplierId,
    supplierName: companies.find(({ id }) => id === draft.supplierId)?.name ?? 'Supplier',
    description: draft.description || purchaseFor(work?.name),
    estimatedCost: draft.amount || 1000,
    reason: draft.reason || draft.notes || 'From smart create',
    workId: work?.id ?? '',
    workName: work?.name ?? '',
    requiredDate: draft.dueDate || work?.dueDate || '—',
  };
}
export type IntakePurchaseRequest = ReturnType<typeof samplePurchaseRequestOf>;

/** `access` is set for a private company. */
type Sharing = { ownerUserId?: string; access?: AccessGrant[] };

export const companyNameOf = (draft: IntakeDraft) => draft.newCompanyName.trim() || draft.title.trim();
const mainContact = (phone: string) => ({ name: 'Main contact', email: '', phone, roles: ['Primary'] });

export async function createCompanyLive(draft: IntakeDraft, { ownerUserId, access }: Sharing, server: Server) {
  const { getToken, attempts } = server;
  const { companyType: type, industry, website, phone } = draft;
  const body = { name: companyNameOf(draft), type, industry, website, owner_user_id: memberNumber(ownerUserId) };
  const isRetry = attempts.client?.name === body.name;
  const id = await companyIdFor(body, server);
  // The form may have changed since the earlier attempt, also from private back to public.
  if (isRetry) await patchCompany(id, body, getToken);
  if (access || isRetry)
    await putCompanyAccess(id, { visibility: access ? 'private' : 'public', access: access ?? [] }, getToken);
  if (phone) await createContact(id, mainContact(phone), getToken);
  return id;
}

export function createCompanyLocally(draft: IntakeDraft, sharing: Sharing, before: PlatformData) {
  const { companyType: type, industry, owner, website, phone } = draft;
  const { data, company } = addCompany(before, {
    name: companyNameOf(draft),
    type,
    industry,
    owner,
    website,
    ...sharing,
    description: draft.notes || draft.description,
    visibility: sharing.access ? 'private' : 'public',
  });
  const contact = { ...mainContact(phone), companyId: company.id, role: 'Primary' };
  return { data: phone ? addContact(data, contact) : data, companyId: company.id };
}
