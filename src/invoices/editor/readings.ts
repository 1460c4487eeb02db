import type { ProposedInvoice } from '../../contracts/contract-draft';
import { type FilledIn, fillIn, namesAnother, takeOut } from '../../lib/filled-in';
import type { InvoiceLine } from '../../state/ledger';
import { toPickedFile } from './attachments';
import { type Choices, chooseCustomer } from './invoice-form';

type Lines = { lines: InvoiceLine[] };

/** A payment that a contract proposes. One that has its draft is never made again. */
export type Payment = ProposedInvoice & { isTicked: boolean; hasDraft?: boolean };

/** The payments of a contract, and where they were read. */
export type Plan = {
  name: string;
  text: string;
  payments: Payment[];
  /** The payment whose items stand in the form, unless something else has been read into it since. */
  openId?: string;
};

/** What documents of one party, or its last invoice, have filled in. */
export type Reading = {
  /** The party as the document names it. */
  name?: string;
  /** The customer that was chosen for it. */
  companyId?: string;
  files: File[];
  choices: FilledIn<Choices>;
  lines: FilledIn<Lines>;
  plan?: Plan;
  /** What was copied from the last invoice, and is no business of another customer. */
  copied?: FilledIn<Choices>;
};

/** All that the person can change in the editor. */
export type EditorState = Lines & { choices: Choices; reading?: Reading };

/** What one document says. A field that it leaves open is absent. */
export type Found = Pick<Reading, 'name' | 'companyId' | 'plan'> & {
  values: Partial<Choices>;
  lines?: InvoiceLine[];
  file?: File;
  /** The document was only taken for that customer's, so it goes along to another one that is chosen for it. */
  isGuess?: boolean;
  /** Whether this is the customer's last invoice and no document. */
  isCopy?: boolean;
};

const isOfAnother = (earlier: Reading, { name, companyId }: Found) =>
  earlier.companyId && companyId ? earlier.companyId !== companyId : namesAnother(earlier.name, name);

/** The party's items go, also where they were corrected, and those that the person has added stay. */
function linesWithout(lines: InvoiceLine[], { values, before }: Reading['lines']) {
  const added = lines.filter(({ id }) => !values.lines?.some((line) => line.id === id));
  return added.length > 0 ? added : (before.lines ?? lines);
}

/**
 * The choices that hold for customer, project and contact once a reading is taken out. One answer for all three, or one
 * customer's project or contact would stay on another's invoice.
 */
function choicesOfCustomer(choices: Choices, { values, before }: Reading['choices'], isSaved: boolean) {
  // A saved invoice keeps its customer.
  if (isSaved) return choices;
  if (!values.companyId) return takeOut(choices, { values, before });
  // Another customer than the reading's was chosen by hand, and stays.
  if (values.companyId !== choices.companyId) return choices;
  return { ...choices, ...before };
}

function withoutReading({ choices, lines }: EditorState, reading: Reading, isSaved: boolean): EditorState {
  const { companyId, workId, contactId, contactEmail } = choicesOfCustomer(choices, reading.choices, isSaved);
  // The documents of a project go with its customer.
  const { attachments } = chooseCustomer(choices, companyId);
  return {
    lines: linesWithout(lines, reading.lines),
    choices: {
      ...takeOut(choices, reading.choices),
      companyId,
      workId,
      contactId,
      contactEmail,
      attachments: attachments.filter(({ file }) => !file || !reading.files.includes(file)),
    },
  };
}

const only = (values: Partial<Choices>, isWanted: (field: string) => boolean): Partial<Choices> =>
  Object.fromEntries(Object.entries(values).filter(([field]) => isWanted(field)));

/** What now comes from the last invoice. A document that names the same has the say. */
function copiedSince({ choices, reading }: EditorState, { isCopy, values }: Found): FilledIn<Choices> | undefined {
  const earlier = reading?.copied;
  if (!isCopy) return earlier && { ...earlier, values: only(earlier.values, (field) => !(field in values)) };
  const ofCustomer = only(values, (field) => ['currency', 'terms', 'poNumber', 'notes'].includes(field));
  return fillIn(choices, ofCustomer, earlier).filledIn;
}

/** A document without payments leaves those of the contract. Other items in the form are no longer one of them. */
function planSince(earlier: Plan | undefined, { plan, lines }: Found) {
  if (plan?.payments.length || !earlier) return plan;
  return lines ? { ...earlier, openId: undefined } : earlier;
}

/**
 * Fills in what a document says. It adds to earlier documents of the same party. What those of another party have
 * filled in goes first.
 */
export function withReading(state: EditorState, found: Found, isSaved: boolean): EditorState {
  const { name, companyId, isGuess, file } = found;
  const isOther = state.reading && isOfAnother(state.reading, found);
  const now = state.reading && isOther ? withoutReading(state, state.reading, isSaved) : state;
  const { reading } = now;
  // What stands in the form without the documents. Only that is put back when a document of another party is read.
  const typed = reading ? withoutReading(now, reading, isSaved) : now;
  const { attachments, ...customer } =
    companyId && !isSaved ? chooseCustomer(now.choices, companyId) : { attachments: now.choices.attachments };
  const choices = fillIn<Choices>(now.choices, { ...customer, ...found.values }, reading?.choices, typed.choices);
  const lines = fillIn<Lines>({ lines: now.lines }, found.lines ? { lines: found.lines } : {}, reading?.lines, typed);
  const isNew = file && !attachments.some((entry) => entry.file === file);
  return {
    ...lines.form,
    choices: { ...choices.form, attachments: isNew ? [...attachments, toPickedFile(file)] : attachments },
    reading: {
      name: name ?? reading?.name,
      companyId: (isGuess ? undefined : companyId) ?? reading?.companyId,
      files: [...(reading?.files ?? []), ...(file ? [file] : [])],
      choices: choices.filledIn,
      lines: lines.filledIn,
      plan: planSince(reading?.plan, found),
      copied: copiedSince(now, found),
    },
  };
}

export const withPayment = (reading: Reading, id: string, fields: Partial<Payment>): Reading => ({
  ...reading,
  plan: reading.plan && {
    ...reading.plan,
    payments: reading.plan.payments.map((payment) => (payment.id === id ? { ...payment, ...fields } : payment)),
  },
});
