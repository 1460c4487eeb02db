/*
 * Defines the demo companies, both customers and suppliers, in one table, and derives from it the
 * key type that the other demo tables use to refer to a company. The table is checked against the
 * row type without losing its literal keys, so a bill or comment that names an unknown company
 * fails to compile. It is then exported a second time under the plain row type, which lets code
 * read the optional fields on whichever company it holds. Adding a company means adding one row,
 * and the key type follows by itself.
 */
import type { CompanyType } from '../../src/state/company.ts';
import type { Colleague } from './team.ts';

type Row = {
  /**
   * Notices, mails and findings spell these names out as text, for example 'Moreau Photography',
   * so a rename here has to be repeated there by hand.
   */
  name: string;
  /**
   * A company can stand on both sides: Fernhollow Studio is 'both' and also has a bill in BILLS.
   */
  type: CompanyType;
  industry: string;
  /**
   * The owner is a colleague's key, not a name. If `onlyFor` is set, the owner keeps access
   * without being listed there: Halverd & Finch belongs to finance and lists just the founder.
   */
  owner: Colleague;
  /** Days until an invoice is due. */
  net: 15 | 30;
  /** The domain of the company's website and e-mail addresses. */
  at: string;
  /**
   * The parts are read by position, so their order matters. The postal code is a string because a
   * number would lose the leading zero of codes such as 04101.
   */
  address: [line1: string, city: string, state: string, postalCode: string];
  /** The company's contacts. The first one receives its e-mail. */
  people: [name: string, jobTitle: string, ...roles: string[]][];
  /**
   * Present only on companies that are no longer active, such as Fennwick Realty. It is never
   * written as false.
   */
  inactive?: true;
  /** The documents that a contractor has handed in. */
  contractor?: string[];
  /** Makes the company private to its owner and these people. */
  onlyFor?: Colleague[];
};

/**
 * `satisfies` checks each row but keeps the exact keys. An annotation of Record<string, Row> would
 * widen the keys to string, and CompanyKey would then accept every text. In `people`, the second
 * element is the job title and the roles start at the third, so 'Billing' appears twice for
 * Dunmere Hosting with two meanings. The first contact need not be the 'Primary' one: Marrowick
 * Hotels lists its billing contact first.
 */
const ROWS = {
  marrowick: {
    name: 'Marrowick Hotels',
    type: 'customer',
    industry: 'Hospitality',
    owner: 'founder',
    net: 30,
    at: 'marrowick.example',
    address: ['41 Quay Street', 'Portland', 'ME', '04101'],
    people: [
      ['Ines Calloway', 'Accounts payable', 'Billing'],
      ['Dara Linwood', 'Head of brand', 'Primary'],
    ],
  },
  osterby: {
    name: 'Osterby Books',
    type: 'customer',
    industry: 'Retail',
    owner: 'business',
    net: 15,
    at: 'osterbybooks.example',
    address: ['8 Chapel Lane', 'Brunswick', 'ME', '04011'],
    people: [['Joss Arden', 'Owner', 'Primary', 'Billing']],
  },
  tavrin: {
    name: 'Tavrin Dental Group',
    type: 'customer',
    industry: 'Health care',
    owner: 'founder',
    net: 30,
    at: 'tavrindental.example',
    address: ['230 Alder Court', 'Augusta', 'ME', '04330'],
    people: [
      ['Maren Tavrin', 'Practice manager', 'Billing'],
      ['Hollis Weir', 'Patient services', 'Primary'],
    ],
  },
  kelluna: {
    name: 'Kelluna Outfitters',
    type: 'customer',
    industry: 'Outdoor goods',
    owner: 'business',
    net: 30,
    at: 'kelluna.example',
    address: ['600 Ridgeline Way', 'Bend', 'OR', '97701'],
    people: [
      ['Petra Solheim', 'Marketing lead', 'Primary'],
      ['Ruben Asher', 'Bookkeeper', 'Billing'],
    ],
  },
  corvane: {
    name: 'Corvane Brewing',
    type: 'customer',
    industry: 'Food and drink',
    owner: 'business',
    net: 15,
    at: 'corvane.example',
    address: ['17 Mill Race', 'Biddeford', 'ME', '04005'],
    people: [['Tobin Crane', 'Co-founder', 'Primary', 'Billing']],
  },
  brindlecot: {
    name: 'Brindlecot Bakery',
    type: 'customer',
    industry: 'Food and drink',
    owner: 'business',
    net: 15,
    at: 'brindlecot.example',
    address: ['3 Market Square', 'Bath', 'ME', '04530'],
    people: [['Wren Abbot', 'Baker and owner', 'Primary', 'Billing']],
  },
  marina: {
    name: 'Sorrelby Marina',
    type: 'customer',
    industry: 'Tourism',
    owner: 'founder',
    net: 30,
    at: 'sorrelbymarina.example',
    address: ['1 Breakwater Road', 'Rockland', 'ME', '04841'],
    people: [['Lorcan Pell', 'Harbour master', 'Primary', 'Billing']],
  },
  halverd: {
    name: 'Halverd & Finch',
    type: 'customer',
    industry: 'Law',
    owner: 'finance',
    net: 30,
    at: 'halverdfinch.example',
    address: ['77 Court Street, Suite 5', 'Portland', 'ME', '04101'],
    people: [['Odette Finch', 'Partner', 'Primary', 'Billing']],
    onlyFor: ['founder'],
  },
  fennwick: {
    name: 'Fennwick Realty',
    type: 'customer',
    industry: 'Real estate',
    owner: 'founder',
    net: 30,
    at: 'fennwick.example',
    address: ['950 Congress Street', 'Portland', 'ME', '04102'],
    people: [['Gideon Marsh', 'Broker', 'Primary', 'Billing']],
    inactive: true,
  },
  fernhollow: {
    name: 'Fernhollow Studio',
    type: 'both',
    industry: 'Interior design',
    owner: 'founder',
    net: 30,
    at: 'fernhollow.example',
    address: ['22 Tannery Row', 'Portsmouth', 'NH', '03801'],
    people: [['Isolde Brandt', 'Studio lead', 'Primary', 'Billing']],
  },
  printWorks: {
    name: 'Sorrelby Print Works',
    type: 'supplier',
    industry: 'Printing',
    owner: 'finance',
    net: 30,
    at: 'sorrelbyprint.example',
    address: ['12 Foundry Yard', 'Rockland', 'ME', '04841'],
    people: [['Casper Lind', 'Orders', 'Primary', 'Billing']],
  },
  electric: {
    name: 'Halverd Electric',
    type: 'supplier',
    industry: 'Electrical work',
    owner: 'finance',
    net: 15,
    at: 'halverdelectric.example',
    address: ['5 Depot Road', 'Saco', 'ME', '04072'],
    people: [['Nora Halverd', 'Office', 'Billing']],
    contractor: ['w9', 'insurance_certificate', 'business_license'],
  },
  moreau: {
    name: 'Moreau Photography',
    type: 'supplier',
    industry: 'Photography',
    owner: 'founder',
    net: 15,
    at: 'moreau.example',
    address: ['9 Lantern Hill', 'Camden', 'ME', '04843'],
    people: [['Vic Moreau', 'Photographer', 'Primary', 'Billing']],
    contractor: ['w9'],
  },
  hosting: {
    name: 'Dunmere Hosting',
    type: 'supplier',
    industry: 'Web hosting',
    owner: 'finance',
    net: 15,
    at: 'dunmere.example',
    address: ['400 Cable Street', 'Burlington', 'VT', '05401'],
    people: [['Accounts', 'Billing', 'Billing']],
  },
} satisfies Record<string, Row>;

/**
 * Derived from the table, so removing a row turns each remaining use of its key in the typed demo
 * tables into a compile error.
 */
export type CompanyKey = keyof typeof ROWS;
/**
 * Typed as Row because the inferred type of ROWS has fields such as `inactive` and `contractor`
 * only on the rows that set them. Through this export they can be read on each company and are
 * undefined where absent.
 */
export const COMPANIES: Record<CompanyKey, Row> = ROWS;
