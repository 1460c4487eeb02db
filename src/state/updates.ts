import type { PlatformCompany, PlatformContact } from './company';
import type { AttentionItem, AuditEntry, Notification, PlatformData } from './data';
import { makeId } from './ids';
import { fullName } from './sharing';
import type { PlatformWork, WorkActivity } from './work';

// Every update returns new data and never mutates its input.

/** The result of a local action that can fail. After a failure `data` is unchanged, so it is always safe to store. */
export type ActionResult = {
  ok: boolean;
  data: PlatformData;
  /** The outcome or the reason for failure, to show to the person. */
  message: string;
  invoiceId?: string;
  paymentId?: string;
};

export const JUST_NOW = 'Just now';
export const currentUserName = (data: PlatformData) => fullName(data.user);

export const appendAudit = (
  data: PlatformData,
  { actor = currentUserName(data), ...entry }: Omit<AuditEntry, 'id' | 'at' | 'actor'> & Partial<AuditEntry>,
): PlatformData => ({
  ...data,
  auditLog: [{ id: makeId('aud'), at: JUST_NOW, actor, ...entry }, ...data.auditLog].slice(0, 200),
});

export const pushNotification = (
  data: PlatformData,
  notice: Partial<Notification> & Pick<Notification, 'kind' | 'title' | 'body'>,
): PlatformData => ({
  ...data,
  notifications: [{ id: makeId('ntf'), at: JUST_NOW, read: false, ...notice }, ...data.notifications].slice(0, 100),
});

export const dropAttention = (data: PlatformData, isDone: (item: AttentionItem) => boolean): PlatformData => ({
  ...data,
  attention: data.attention.filter((item) => !isDone(item)),
});

export const updateWork = (
  data: PlatformData,
  workId: string,
  change: (work: PlatformWork) => PlatformWork,
): PlatformData => ({ ...data, works: data.works.map((work) => (work.id === workId ? change(work) : work)) });

export const addWorkActivity = (
  data: PlatformData,
  workId: string,
  { at = JUST_NOW, ...activity }: Omit<WorkActivity, 'id' | 'workId' | 'at'> & { at?: string },
): PlatformData =>
  updateWork(data, workId, (work) => ({
    ...work,
    activity: [{ id: makeId('act'), workId, at, ...activity }, ...work.activity],
  }));

type NewCompany = Pick<PlatformCompany, 'name' | 'type'> &
  Partial<
    Pick<
      PlatformCompany,
      | 'industry'
      | 'owner'
      | 'ownerUserId'
      | 'description'
      | 'website'
      | 'billingAddress'
      | 'shippingAddress'
      | 'visibility'
      | 'access'
    >
  >;

/** Also returns the new company, so that the caller can open it or add contacts. */
export function addCompany(data: PlatformData, fields: NewCompany): { data: PlatformData; company: PlatformCompany } {
  const company: PlatformCompany = {
    ...fields,
    id: makeId('co'),
    industry: fields.industry || '—',
    owner: fields.owner || currentUserName(data),
    access: fields.visibility === 'private' ? fields.access : undefined,
    openWork: 0,
    totalRevenue: 0,
    outstandingAr: 0,
    overdueAmount: 0,
    openPos: 0,
    totalSpend: 0,
    outstandingAp: 0,
    lastActivity: JUST_NOW,
    nextAction: 'Add a contact or create work',
    insights: [fields.description, fields.website && `Website: ${fields.website}`].filter((text): text is string =>
      Boolean(text),
    ),
  };
  const added = { ...data, companies: [company, ...data.companies] };
  return {
    company,
    data: appendAudit(added, {
      action: 'Company created',
      objectType: 'company',
      objectLabel: company.name,
      source: 'user',
    }),
  };
}

/** Appends the contact, because offers and invoices go to a company's first contact. */
export const addContact = (data: PlatformData, contact: Omit<PlatformContact, 'id'>): PlatformData =>
  appendAudit(
    { ...data, contacts: [...data.contacts, { ...contact, id: makeId('ct') }] },
    { action: 'Contact added', objectType: 'contact', objectLabel: contact.name, source: 'user' },
  );
