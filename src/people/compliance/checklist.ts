/*
 * Builds the list of hiring obligations for one work state. A state code is looked up in the
 * agency map; a known state gets the federal items, five items worded from its name and linked to
 * its agencies, and then its entries among the extras. An unknown or empty code gets the federal
 * items alone. Nothing is stored per employee here: the result depends only on the code and on the
 * constant tables.
 */
import { STATE_COMPLIANCE_AGENCIES } from './states';

/**
 * These keys are also the allowed values of an item's category, through keyof typeof below. A new
 * category therefore needs its label here first, or the item that uses it does not compile.
 */
export const COMPLIANCE_CATEGORY_LABELS = {
  federal: 'Federal',
  new_hire: 'New hire',
  tax: 'Tax',
  unemployment: 'Unemployment',
  workers_comp: 'Workers’ compensation',
  posters: 'Posters',
  leave: 'Leave',
  other: 'Other',
};

type ComplianceItem = {
  /**
   * Unique within one checklist. Three forms keep the ids apart: "fed-" for federal items, the
   * upper-case code for the five generated ones ("CA-ui") and the lower-case code for the extras
   * ("ca-de4").
   */
  id: string;
  category: keyof typeof COMPLIANCE_CATEGORY_LABELS;
  title: string;
  detail: string;
  referenceUrl: string;
  referenceLabel: string;
};

/**
 * This array itself is returned for an unknown code, and its objects are shared by all other
 * checklists too, so a caller must not change the list or its items.
 */
const FEDERAL_COMPLIANCE_ITEMS: ComplianceItem[] = [
  {
    id: 'fed-i9',
    category: 'federal',
    title: 'Form I-9 — Employment eligibility',
    detail: 'Verify identity and work authorization within three business days of the start date.',
    referenceUrl: 'https://www.uscis.gov/i-9',
    referenceLabel: 'USCIS Form I-9',
  },
  {
    id: 'fed-w4',
    category: 'federal',
    title: 'Form W-4 — Federal income tax withholding',
    detail: 'Have the employee complete a current W-4 for federal withholding.',
    referenceUrl: 'https://www.irs.gov/forms-pubs/about-form-w-4',
    referenceLabel: 'IRS Form W-4',
  },
  {
    id: 'fed-posters',
    category: 'federal',
    title: 'Federal workplace posters',
    detail: 'Post required federal notices (FLSA, OSHA, EEO, FMLA where applicable, and others).',
    referenceUrl: 'https://www.dol.gov/general/topics/posters',
    referenceLabel: 'DOL workplace posters',
  },
  {
    id: 'fed-flsa',
    category: 'federal',
    title: 'FLSA wage and hour classification',
    detail: 'Confirm exempt/non-exempt status, minimum wage, overtime, and recordkeeping.',
    referenceUrl: 'https://www.dol.gov/agencies/whd/flsa',
    referenceLabel: 'DOL Fair Labor Standards Act',
  },
  {
    id: 'fed-newhire-national',
    category: 'federal',
    title: 'National Directory of New Hires',
    detail: 'State new-hire reports feed the federal directory used for child support enforcement.',
    referenceUrl: 'https://acf.gov/css',
    referenceLabel: 'HHS new-hire reporting',
  },
];

/** What some states ask for beyond the usual. Each id begins with its state's code. */
const STATE_EXTRAS: ComplianceItem[] = [
  {
    id: 'ca-de4',
    category: 'tax',
    title: 'Form DE 4 — State withholding',
    detail: 'California employee withholding allowance certificate.',
    referenceUrl: 'https://edd.ca.gov',
    referenceLabel: 'EDD forms (DE 4)',
  },
  {
    id: 'ca-paid-sick',
    category: 'leave',
    title: 'Healthy Workplaces paid sick leave',
    detail: 'California paid sick leave accrual, use, and notice requirements.',
    referenceUrl: 'https://www.dir.ca.gov/dlse/paid_sick_leave.htm',
    referenceLabel: 'DIR paid sick leave',
  },
  {
    id: 'co-checklist',
    category: 'other',
    title: 'New employer checklist',
    detail: 'Colorado Department of Labor & Employment hiring checklist.',
    referenceUrl: 'https://cdle.colorado.gov',
    referenceLabel: 'CDLE new employer checklist',
  },
  {
    id: 'ny-it2104',
    category: 'tax',
    title: 'Form IT-2104 — State withholding',
    detail: 'New York employee withholding allowance certificate.',
    referenceUrl: 'https://www.tax.ny.gov',
    referenceLabel: 'NY Form IT-2104',
  },
  {
    id: 'or-hire-guide',
    category: 'other',
    title: 'Hiring your first employees',
    detail: 'BOLI checklist for becoming an Oregon employer.',
    referenceUrl: 'https://www.oregon.gov/boli',
    referenceLabel: 'BOLI hiring guide',
  },
  {
    id: 'sc-hire',
    category: 'other',
    title: 'Hiring employees overview',
    detail: 'South Carolina Business One Stop hiring requirements.',
    referenceUrl: 'https://scbos.sc.gov',
    referenceLabel: 'SCBOS hiring employees',
  },
  {
    id: 'wa-paid-leave',
    category: 'leave',
    title: 'Paid Family and Medical Leave',
    detail: 'Washington PFML employer registration and withholding.',
    referenceUrl: 'https://paidleave.wa.gov/employers/',
    referenceLabel: 'WA Paid Leave (employers)',
  },
];

/** The employer's obligations: the federal ones, then those of the state with this upper-case code. */
export function complianceChecklist(code: string): ComplianceItem[] {
  // The lookup is case-sensitive: "CA" finds California, while "ca" finds nothing and yields the
  // federal items only. Callers that hold free text have to convert it first.
  const state = STATE_COMPLIANCE_AGENCIES.get(code);
  // This return also guards the code below, which needs the state's name and addresses and would
  // otherwise build ids such as "-new-hire" from an empty code.
  if (!state) return FEDERAL_COMPLIANCE_ITEMS;
  const { name, laborUrl } = state;
  // The order here is the order of the result. Texas has no extras, so it gets 5 + 5 = 10 items;
  // New York has one extra and gets 11; California has two and gets 12. An agency address that is
  // undefined is replaced by the labor address through ??, which would keep an empty string, so
  // leave an address out rather than blank. The extras are picked by the lower-cased code and a
  // hyphen, so an extra with an upper-case id would not be found.
  return [
    ...FEDERAL_COMPLIANCE_ITEMS,
    {
      id: `${code}-new-hire`,
      category: 'new_hire',
      title: `${name} new-hire reporting`,
      detail: `Report this hire to ${name} within the state’s required window (often 20 days).`,
      referenceUrl: state.newHireUrl ?? laborUrl,
      referenceLabel: state.newHireLabel ?? `${name} new-hire reporting`,
    },
    {
      id: `${code}-labor`,
      category: 'other',
      title: `${name} labor & workforce agency`,
      detail: 'State labor department / workforce portal for wage-hour and employer guidance.',
      referenceUrl: laborUrl,
      referenceLabel: `${name} labor agency`,
    },
    {
      id: `${code}-ui`,
      category: 'unemployment',
      title: `${name} unemployment insurance`,
      detail: 'Register and report wages for state unemployment insurance when required.',
      referenceUrl: state.unemploymentUrl ?? laborUrl,
      referenceLabel: `${name} unemployment`,
    },
    {
      id: `${code}-wc`,
      category: 'workers_comp',
      title: `${name} workers’ compensation`,
      detail: 'Confirm coverage requirements and carrier registration for this work state.',
      referenceUrl: state.workersCompUrl ?? laborUrl,
      referenceLabel: `${name} workers’ comp`,
    },
    {
      id: `${code}-posters`,
      category: 'posters',
      title: `${name} required posters`,
      detail: 'Post required state workplace notices alongside federal posters.',
      referenceUrl: state.postersUrl ?? laborUrl,
      referenceLabel: `${name} posters`,
    },
    ...STATE_EXTRAS.filter(({ id }) => id.startsWith(`${code.toLowerCase()}-`)),
  ];
}
