import { unreadableNumber } from '../../lib/formats/typed-number';
import type { CompanyType, PlatformCompany } from '../../state/company';
import type { PlatformData } from '../../state/data';
import { fullName } from '../../state/sharing';
import { isAboveZero } from '../../work/plan/payment-plan';

export type IntakeKind = 'quote' | 'invoice' | 'purchase-request' | 'company';
export type ConfidenceLevel = 'high' | 'medium' | 'low';
/** An empty number is undefined, and an unreadable one NaN. */
export type IntakeLineItem = { description: string; qty: number | undefined; unitPrice: number | undefined };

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

export const BLANK_ITEM: IntakeLineItem = { description: '', qty: 1, unitPrice: undefined };

const TEXTS = {
  companyId: '',
  companyName: '',
  newCompanyName: '',
  workId: '',
  workName: '',
  supplierId: '',
  supplierName: '',
  title: '',
  dueDate: '',
  quantity: '',
  notes: '',
  description: '',
  reason: '',
  website: '',
  industry: '',
  phone: '',
  owner: '',
  fileName: '',
};

/** The form of every kind. Dates are held as they were typed or found. */
export type IntakeDraft = typeof TEXTS & {
  amount: number | undefined;
  /** Whether the quote's customer is to be created from `newCompanyName`. */
  createNewCompany: boolean;
  companyType: CompanyType;
  lineItems: IntakeLineItem[];
  confidence: Partial<Record<RatedField, ConfidenceLevel>>;
};

export const blankDraft = ({ user }: PlatformData): IntakeDraft => ({
  ...TEXTS,
  amount: undefined,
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

export function initialIntakeDraft(data: PlatformData, defaultCompanyId?: string | null): IntakeDraft {
  const { companies, works } = data;
  const company =
    companies.find(({ id }) => id === defaultCompanyId) ?? companiesAs('customer', companies)[0] ?? companies[0];
  const work = works.find(({ companyId }) => companyId === company?.id) ?? works[0];
  return {
    ...blankDraft(data),
    ...companyFields(company),
    ...workFields(work),
    ...supplierFields(companiesAs('supplier', companies)[0]),
    amount: work?.value,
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
  'dueDate',
] as const;

export const describedItems = ({ lineItems }: IntakeDraft) => lineItems.filter(({ description }) => description.trim());

export function mergeMappedDraft(current: IntakeDraft, mapped: IntakeDraft): IntakeDraft {
  const { lineItems } = describedItems(mapped).length > 0 ? mapped : current;
  const merged = { ...mapped, lineItems, amount: mapped.amount ?? current.amount };
  for (const field of KEPT_WHEN_EMPTY) merged[field] ||= current[field];
  return merged;
}

/** The items' total, rounded because three times 0.1 makes 0.30000000000000004. */
export const lineItemsTotal = (items: IntakeLineItem[]) =>
  Number(items.reduce((sum, { qty = 0, unitPrice = 0 }) => sum + qty * unitPrice, 0).toPrecision(15));

export const unreadableIntake = ({ amount, lineItems }: IntakeDraft, amountLabel: string) =>
  unreadableNumber({
    [amountLabel]: amount,
    ...Object.fromEntries(
      lineItems.flatMap(({ qty, unitPrice }, at) => [
        [`Qty in line ${at + 1}`, qty],
        [`Price in line ${at + 1}`, unitPrice],
      ]),
    ),
  });

export function canCreateFromIntake(draft: IntakeDraft, kind: IntakeKind, isRevealed: boolean) {
  // An unreadable amount counts here, because its refusal tells the person what to correct.
  const hasAmount = isAboveZero(draft.amount) || Number.isNaN(draft.amount);
  if (kind === 'company') return Boolean(draft.newCompanyName.trim() || draft.title.trim());
  if (kind === 'invoice') return Boolean(draft.workId) && hasAmount;
  if (kind === 'purchase-request') return Boolean(draft.supplierId && (draft.description.trim() || hasAmount));
  const customer = draft.createNewCompany ? draft.newCompanyName.trim() : draft.companyId;
  return Boolean(customer && (draft.title.trim() || draft.notes.trim() || isRevealed));
}
