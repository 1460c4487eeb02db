import { type FilledIn, fillIn, namesAnother, takeOut } from '../../lib/filled-in';
import type { InvoiceLine } from '../../state/ledger';
import { toPickedFile } from './attachments';
import { type Choices, chooseCustomer } from './invoice-form';

type Lines = { lines: InvoiceLine[] };

/** What documents of one party have filled in. */
export type Reading = {
  isContract: boolean;
  /** The party as the document names it. */
  name?: string;
  /** The customer that was chosen for it. */
  companyId?: string;
  files: File[];
  choices: FilledIn<Choices>;
  lines: FilledIn<Lines>;
};

/** All that the person can change in the editor. */
export type EditorState = Lines & { choices: Choices; reading?: Reading };

/** What one document says. A field that it leaves open is absent. */
export type Found = Pick<Reading, 'isContract' | 'name' | 'companyId'> & {
  values: Partial<Choices>;
  lines?: InvoiceLine[];
  file?: File;
};

const isOfAnother = (earlier: Reading, { isContract, name, companyId }: Found) =>
  (earlier.isContract && isContract) ||
  (namesAnother(earlier.name, name) && !(companyId && companyId === earlier.companyId));

/** A saved invoice keeps its customer. Otherwise it would be saved with another company's contact. */
function withoutReading({ choices, lines }: EditorState, reading: Reading, isSaved: boolean): EditorState {
  const { companyId, workId, contactId, contactEmail } = choices;
  return {
    ...takeOut({ lines }, reading.lines),
    choices: {
      ...takeOut(choices, reading.choices),
      ...(isSaved && { companyId, workId, contactId, contactEmail }),
      attachments: choices.attachments.filter(({ file }) => !file || !reading.files.includes(file)),
    },
  };
}

/**
 * Fills in what a document says. It adds to earlier documents of the same party. What those of another party have
 * filled in goes first, and so does an earlier contract.
 */
export function withReading(state: EditorState, found: Found, isSaved: boolean): EditorState {
  const { isContract, name, companyId, file } = found;
  const isOther = state.reading && isOfAnother(state.reading, found);
  const now = state.reading && isOther ? withoutReading(state, state.reading, isSaved) : state;
  const { reading } = now;
  const { attachments, ...customer } =
    companyId && !isSaved ? chooseCustomer(companyId)(now.choices) : { attachments: now.choices.attachments };
  const choices = fillIn<Choices>(now.choices, { ...customer, ...found.values }, reading?.choices);
  const lines = fillIn<Lines>({ lines: now.lines }, found.lines ? { lines: found.lines } : {}, reading?.lines);
  const isNew = file && !attachments.some((entry) => entry.file === file);
  return {
    ...lines.form,
    choices: { ...choices.form, attachments: isNew ? [...attachments, toPickedFile(file)] : attachments },
    reading: {
      isContract,
      name: name ?? reading?.name,
      companyId: companyId ?? reading?.companyId,
      files: [...(reading?.files ?? []), ...(file ? [file] : [])],
      choices: choices.filledIn,
      lines: lines.filledIn,
    },
  };
}
