import type { CompanyType, PlatformCompany } from '../../state/company';
import type { PlatformData } from '../../state/data';
import { fullName } from '../../state/sharing';

export type IntakeKind = 'quote' | 'invoice' | 'purchase-request' | 'company';
export type ConfidenceLevel = 'high' | 'medium' | 'low';
export type IntakeLineItem = { description: string; qty: string; unitPrice: string };

export type RatedField =
  | 'company'
  | 'companyType'
  | 'title'
  | 'amount'
  | 'dueDate'
  | 'quantity'
  | 'work'
  | 'supplier'
  | 'description'
  | 'lineItems'
  | 'website'
  | 'industry';

export const BLANK_ITEM: IntakeLineItem = { description: '', qty: '1', unitPrice: '' };

const TEXTS = {
  ...{ companyId: '', companyName: '', newCompanyName: '', workId: '', workName: '', supplierId: '', supplierName: '' },
  ...{ title: '', amount: '', dueDate: '', quantity: '', notes: '', description: '', reason: '' },
  ...{ website: '', industry: '', phone: '', owner: '', fileName: '' },
};

/** The form of every kind. Amounts and dates are held as they were typed or found. */
export type IntakeDraft = typeof TEXTS & {
  /** Whether the quote's customer is to be created from `newCompanyName`. */
  createNewCompany: boolean;
  companyType: CompanyType;
  lineItems: IntakeLineItem[];
  confidence: Partial<Record<RatedField, ConfidenceLevel>>;
};

export const blankDraft = ({ user }: PlatformData): IntakeDraft => ({
  ...TEXTS,
  owner: fullName(user),
  createNewCompany: false,
  companyType: 'customer',
  lineItems: [BLANK_ITEM],
  confidence: {},
});

export const companiesAs = (role: 'customer' | 'supplier', companies: PlatformCompany[]) =>
  companies.filter(({ type }) => type === role || type === 'both');

type Named = { id: string; name: string } | undefined;
export const companyFields = (company: Named) => ({ companyId: company?.id ?? '', companyName: company?.name ?? '' });
export const supplierFields = (company: Named) => ({
  supplierId: company?.id ?? '',
  supplierName: company?.name ?? '',
});
export const workFields = (work: Named) => ({ workId: work?.id ?? '', workName: work?.name ?? '' });

export function initialIntakeDraft(
  data: PlatformData,
  kind: IntakeKind,
  defaultCompanyId?: string | null,
): IntakeDraft {
  const { companies, works } = data;
  const company =
    companies.find(({ id }) => id === defaultCompanyId) ?? companiesAs('customer', companies)[0] ?? companies[0];
  const work = works.find(({ companyId }) => companyId === company?.id) ?? works[0];
  return {
    ...blankDraft(data),
    ...companyFields(company),
    ...workFields(work),
    ...supplierFields(companiesAs('supplier', companies)[0]),
    amount: work ? String(work.value) : '',
    dueDate: kind === 'invoice' ? 'Net 30' : '',
  };
}

const KEPT_WHEN_EMPTY = [
  'companyId',
  'companyName',
  'workId',
  'workName',
  'supplierId',
  'supplierName',
  'owner',
  'amount',
  'dueDate',
] as const;

export const describedItems = ({ lineItems }: IntakeDraft) => lineItems.filter(({ description }) => description.trim());

export function mergeMappedDraft(current: IntakeDraft, mapped: IntakeDraft): IntakeDraft {
  const merged = { ...mapped, lineItems: describedItems(mapped).length > 0 ? mapped.lineItems : current.lineItems };
  for (const field of KEPT_WHEN_EMPTY) merged[field] ||= current[field];
  return merged;
}

/** Reads the digits and the point of a text such as "$1,200.50" or "2 pcs". An unreadable text counts as 0. */
export const numberIn = (text: string) => Number(text.replace(/[^\d.]/g, '')) || 0;

export const lineItemsTotal = (items: IntakeLineItem[]) =>
  items.reduce((sum, { qty, unitPrice }) => sum + numberIn(qty) * numberIn(unitPrice), 0);

/** The items' total for the amount field, or nothing for a total of 0. Three times 0.1 must not read 0.30000000000000004. */
export function totalText(items: IntakeLineItem[]) {
  const total = lineItemsTotal(items);
  return total > 0 ? String(Number(total.toPrecision(15))) : '';
}

export function canCreateFromIntake(draft: IntakeDraft, kind: IntakeKind, isRevealed: boolean) {
  const hasAmount = numberIn(draft.amount) > 0;
  if (kind === 'company') return Boolean(draft.newCompanyName.trim() || draft.title.trim());
  if (kind === 'invoice') return Boolean(draft.workId) && hasAmount;
  if (kind === 'purchase-request') return Boolean(draft.supplierId && (draft.description.trim() || hasAmount));
  const customer = draft.createNewCompany ? draft.newCompanyName.trim() : draft.companyId;
  return Boolean(customer && (draft.title.trim() || draft.notes.trim() || isRevealed));
}
