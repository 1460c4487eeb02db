import type { InvoiceFilter } from '../../invoices/list/invoice-filters';
import { type Nav, type Place, START } from './place';

/** Maps a query parameter to a field of the place. */
type Param = {
  [Field in keyof Place]: {
    key: string;
    field: Field;
    read: (text: string) => Place[Field] | undefined;
    /** The default value, which is left out of the address. If absent, every value is written. */
    unwritten?: Place[Field];
    /** The parameter is written only while this field of the place is set. */
    within?: keyof Place;
  };
}[keyof Place];

const oneOf =
  <T extends string>(...allowed: T[]) =>
  (text: string) =>
    allowed.find((value) => value === text);
const recordId = (text: string) => (/^[\w.:-]{1,80}$/.test(text) ? text : undefined);
const positiveNumber = (text: string) =>
  /^\d+$/.test(text) && Number(text) > 0 && Number.isSafeInteger(Number(text)) ? Number(text) : undefined;

const FILTERS: Record<string, InvoiceFilter> = {
  Draft: 'Draft',
  Rejected: 'Rejected',
  Approved: 'Approved',
  Sent: 'Sent',
  Processing: 'Processing',
  Paid: 'Paid',
  Void: 'Void',
  // Filter names used by older links.
  Closed: 'Void',
  backlog: 'Draft',
};
const invoiceFilter = (text: string) => {
  const known = text.split(',').flatMap((part) => {
    const name = part.trim();
    return Object.hasOwn(FILTERS, name) ? (FILTERS[name] ?? []) : [];
  });
  return [...new Set(known)];
};

const PARAMS: Partial<Record<Nav, Param[]>> = {
  money: [
    {
      key: 'section',
      field: 'moneyTab',
      read: oneOf('receivables', 'payables', 'bills', 'approvals'),
      unwritten: 'receivables',
    },
    { key: 'invoices', field: 'invoiceFilter', read: invoiceFilter, unwritten: [] },
    { key: 'invoice', field: 'selectedInvoiceId', read: recordId, unwritten: null },
    { key: 'bill', field: 'selectedBillId', read: recordId, unwritten: null },
    { key: 'expense', field: 'selectedExpenseId', read: positiveNumber, unwritten: null },
  ],
  companies: [
    { key: 'company', field: 'openCompanyId', read: recordId, unwritten: null },
    {
      key: 'ctab',
      field: 'companyTab',
      read: oneOf('overview', 'work', 'financials', 'comments', 'documents'),
      unwritten: 'overview',
      within: 'openCompanyId',
    },
    // `ctype` is always written: without it, an address means clients or vendors, and "all" would not survive a reload.
    { key: 'ctype', field: 'companyType', read: oneOf('all', 'clients', 'vendors') },
  ],
  orders: [
    { key: 'work', field: 'openWorkId', read: recordId, unwritten: null },
    {
      key: 'wtab',
      field: 'detailTab',
      read: oneOf('overview', 'activity', 'comments', 'documents', 'financials'),
      unwritten: 'financials',
      within: 'openWorkId',
    },
    {
      key: 'orders',
      field: 'ordersTab',
      read: oneOf('work', 'purchase_orders', 'purchase_requests'),
      unwritten: 'work',
    },
    { key: 'po', field: 'selectedPurchaseOrderId', read: recordId, unwritten: null },
    { key: 'pr', field: 'selectedPurchaseRequestId', read: recordId, unwritten: null },
  ],
  documents: [
    {
      key: 'sign',
      field: 'signatureFilter',
      read: oneOf('all', 'pending', 'signed', 'voided', 'declined', 'none'),
      unwritten: 'all',
    },
    { key: 'files', field: 'attachmentFilter', read: oneOf('all', 'attached', 'unattached'), unwritten: 'all' },
    { key: 'doc', field: 'openDocId', read: positiveNumber, unwritten: null },
    { key: 'batch', field: 'openBatchKey', read: recordId, unwritten: null },
  ],
  settings: [
    { key: 'ttab', field: 'templatesTab', read: oneOf('mine', 'provided'), unwritten: 'mine' },
    { key: 'template', field: 'openTemplateId', read: recordId, unwritten: null },
  ],
};
/** Parameters that are read from the first address in any section, and apply once their own section is opened. */
const ANYWHERE = ['ctab', 'ctype', 'invoices', 'expense', 'wtab', 'sign', 'files', 'doc', 'batch', 'ttab', 'template'];

const readFields = (params: Param[], query: URLSearchParams, absent: Place): Partial<Place> =>
  Object.fromEntries(params.map(({ key, field, read }) => [field, read(query.get(key) ?? '') ?? absent[field]]));

/** Reads the current section's query parameters, leaving the other sections' fields alone. */
export function readQuery({ pathname, searchParams: query }: URL, { nav, settingsSection }: Place): Partial<Place> {
  if (nav === 'settings' && settingsSection !== 'Templates') return {};
  const companyType = pathname.includes('/vendors') ? 'vendors' : 'clients';
  const fields = readFields(PARAMS[nav] ?? [], query, { ...START, companyType });
  if (nav !== 'money') return fields;
  // A link to an expense report or a bill opens that record's tab, whichever tab the link names.
  if (fields.selectedExpenseId || query.get('new') === 'expense') return { ...fields, moneyTab: 'payables' };
  return fields.selectedBillId ? { ...fields, moneyTab: 'bills' } : fields;
}

/** Reads the `ANYWHERE` parameters from the address at which the page was opened. */
export function readEntryQuery({ searchParams: query }: URL): Partial<Place> {
  const params = Object.values(PARAMS)
    .flat()
    .filter(({ key }) => ANYWHERE.includes(key) && query.has(key));
  const fields = readFields(params, query, START);
  return fields.selectedExpenseId || query.get('new') === 'expense' ? { ...fields, moneyTab: 'payables' } : fields;
}

/** Builds the query string of a place, starting from the current one. */
export function buildWorkspaceQuery(place: Place, search: string): string {
  const query = new URLSearchParams(search);
  const organization = query.get('org') ?? '';
  const owned = PARAMS[place.nav] ?? [];
  for (const key of new Set(query.keys())) if (!owned.some((param) => param.key === key)) query.delete(key);
  const hasValues = place.nav !== 'settings' || place.settingsSection === 'Templates';
  for (const { key, field, unwritten, within } of hasValues ? owned : []) {
    const value = String(place[field] ?? '');
    const goesWithoutSaying = value === String(unwritten ?? '') || (within && place[within] === null);
    if (goesWithoutSaying) query.delete(key);
    else query.set(key, value);
  }
  if (/^\d+$/.test(organization) && Number(organization) > 0) query.append('org', organization);
  const text = query.toString();
  return text && `?${text}`;
}
