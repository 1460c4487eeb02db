import { type InvoiceFilter, type Nav, type Place, START } from './place';

/** One key of the address and the field of the place that it stands for. */
type Param = {
  [Field in keyof Place]: {
    key: string;
    field: Field;
    read: (text: string) => Place[Field] | undefined;
    /** The value that goes without saying; none when every value is written. */
    unwritten?: Place[Field];
    /** Written only while this record is open. */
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
  // Names of older addresses.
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
    // Old addresses name no type and mean clients, or vendors: only a written one survives a reload.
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
/** These are taken over whatever the section, and wait there for theirs to be opened. */
const ANYWHERE = ['ctab', 'ctype', 'invoices', 'expense', 'wtab', 'sign', 'files', 'doc', 'batch', 'ttab', 'template'];

const readFields = (params: Param[], query: URLSearchParams, absent: Place): Partial<Place> =>
  Object.fromEntries(params.map(({ key, field, read }) => [field, read(query.get(key) ?? '') ?? absent[field]]));

/** What the query says of one section; the other sections' selections are not its business. */
export function readQuery({ pathname, searchParams: query }: URL, { nav, settingsSection }: Place): Partial<Place> {
  if (nav === 'settings' && settingsSection !== 'Templates') return {};
  // A link to one record does not have to name its tab.
  const isExpense = positiveNumber(query.get('expense') ?? '') || query.get('new') === 'expense';
  const tabOfRecord = isExpense ? 'payables' : recordId(query.get('bill') ?? '') ? 'bills' : 'receivables';
  const companyType = pathname.includes('/vendors') ? 'vendors' : 'clients';
  return readFields(PARAMS[nav] ?? [], query, { ...START, companyType, moneyTab: tabOfRecord });
}

/** What the first address of the page says of records in any section. */
export function readEntryQuery({ searchParams: query }: URL): Partial<Place> {
  const params = Object.values(PARAMS)
    .flat()
    .filter(({ key }) => ANYWHERE.includes(key) && query.has(key));
  const fields = readFields(params, query, START);
  return fields.selectedExpenseId || query.get('new') === 'expense' ? { ...fields, moneyTab: 'payables' } : fields;
}

/** The query that belongs to a place, built on the one that the address has now. */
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
