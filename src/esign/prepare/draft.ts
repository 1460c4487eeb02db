import { clampToRange, keptOnPage } from '../../files/preview/page-geometry';
import { isEqual } from '../../lib/is-equal';
import { defaultFieldSize, type FieldType, fieldRequiredByDefault, resized } from '../signature-fields';
import type { Routing, SignatureField, SignatureRequest, Signer } from '../signature-records';
import { plainTextToHtml } from './note-html';

export type PrepareRecipient = Signer & { key: string };
export type PlacedField = SignatureField & {
  key: string;
  recipientKey: string;
  /** Whether the sender has given the field to its recipient by hand. */
  isGiven?: boolean;
  /** Whether the server found the field, and nobody has changed it since. */
  isFound?: boolean;
};

/** A request while its sender works on it. There is always at least one recipient. */
export type Draft = {
  recipients: PrepareRecipient[];
  /** The recipient who gets new fields. */
  activeKey: string;
  routing?: Routing;
  /** The fields of all documents. */
  fields: PlacedField[];
  selectedKey?: string;
  /** The field that was pressed last. Merely placing, dragging or resizing a field is no press. */
  pressedKey?: string;
  /** The current document, whose pages are on screen. */
  documentId?: number;
  subject: string;
  /** The sender's note to the signers, as HTML. */
  note: string;
  batchName: string;
  cc: string;
  copySelf: boolean;
};

export type Edit = (draft: Draft) => Draft;
/** The inputs that all parts of the preparation screen share. */
export type DraftProps = { draft: Draft; onEdit: (edit: Edit) => void };

let lastRecipient = 0;
let lastField = 0;
export const newFieldKey = () => `new-${++lastField}`;
export const newRecipient = (name?: string | null, email?: string | null): PrepareRecipient => ({
  key: `recipient-${++lastRecipient}`,
  name: name ?? '',
  email: email ?? '',
});

/** The key of the row at a position counted from 1. A position outside the list gives the nearest row. */
export const keyAt = (keys: string[], position?: number | null) =>
  keys[clampToRange(position ?? 1, 1, keys.length) - 1] ?? '';
export const keysOf = (rows: { key: string }[]) => rows.map(({ key }) => key);

export const givenName = ({ name, email }: Signer) => name.trim() || email.trim();
export const displayName = (recipient: Signer, index: number) => givenName(recipient) || `Signer ${index + 1}`;

/** The index of a field's recipient, which chooses its colour. */
export const signerIndexOf = ({ recipients }: Draft, { recipientKey }: PlacedField) =>
  Math.max(0, keysOf(recipients).indexOf(recipientKey));

/** With several recipients, the fields of all but the active one are dimmed. */
export const isFaded = ({ recipients, activeKey }: Draft, { recipientKey }: PlacedField) =>
  recipients.length > 1 && recipientKey !== activeKey;

export function draftOf(request: SignatureRequest, batchName: string): Draft {
  const named = (request.signers ?? []).filter(({ name, email }) => name || email);
  const signers = named.length > 0 ? named : [{ name: request.to_name, email: request.to_email }];
  const recipients = signers.map(({ name, email }) => newRecipient(name, email));
  const keys = keysOf(recipients);
  return {
    recipients,
    activeKey: keyAt(keys),
    routing: request.routing === 'sequential' || request.routing === 'parallel' ? request.routing : undefined,
    fields: request.documents.flatMap(({ id, fields }) =>
      fields.map((field) => ({
        ...field,
        request_file_id: id,
        key: field.id == null ? newFieldKey() : `saved-${field.id}`,
        recipientKey: keyAt(keys, field.signer_position),
        isFound: true,
      })),
    ),
    documentId: request.documents[0]?.id,
    subject: request.subject ?? '',
    note: plainTextToHtml(request.message ?? ''),
    batchName: request.batch_name || batchName,
    cc: request.cc ?? '',
    copySelf: false,
  };
}

/** What is sent, without what is merely selected on the screen. */
const contentOf = ({ activeKey, selectedKey, pressedKey, documentId, ...content }: Draft) => content;
export const hasSameContent = (a: Draft, b: Draft) => isEqual(contentOf(a), contentOf(b));

export const set =
  (changes: Partial<Draft>): Edit =>
  (draft) => ({ ...draft, ...changes });

const changed = <Row extends { key: string }>(rows: Row[], key: string, change: (row: Row) => Row) =>
  rows.map((row) => (row.key === key ? change(row) : row));

export const addRecipient =
  (added: PrepareRecipient): Edit =>
  (draft) => ({ ...draft, recipients: [...draft.recipients, added], activeKey: added.key });

export const changeRecipient =
  (key: string, changes: Partial<Signer>): Edit =>
  (draft) => ({ ...draft, recipients: changed(draft.recipients, key, (row) => ({ ...row, ...changes })) });

/** The fields of a removed recipient go to one who has none yet and so takes the place, or else to the next in line. */
export const removeRecipient =
  (key: string): Edit =>
  (draft) => {
    const recipients = draft.recipients.filter((row) => row.key !== key);
    const successor = recipients.find((row) => !draft.fields.some(({ recipientKey }) => recipientKey === row.key));
    const heir = successor?.key ?? keyAt(keysOf(recipients), keysOf(draft.recipients).indexOf(key) + 1);
    return {
      ...draft,
      recipients,
      fields: draft.fields.map((field) =>
        field.recipientKey === key ? { ...field, recipientKey: heir, isGiven: false } : field,
      ),
      routing: recipients.length > 1 ? draft.routing : undefined,
      activeKey: draft.activeKey === key ? keyAt(keysOf(recipients)) : draft.activeKey,
    };
  };

type NewField = { key: string; type: FieldType; page: number; x: number; y: number };

/** Adds a field for the active recipient to the current document. */
export const placeField =
  ({ key, type, page, x, y }: NewField): Edit =>
  (draft) => {
    if (draft.documentId === undefined) return draft;
    const field: PlacedField = keptOnPage({
      key,
      recipientKey: draft.activeKey,
      request_file_id: draft.documentId,
      page,
      x,
      y,
      ...defaultFieldSize(type),
      field_type: type,
      required: fieldRequiredByDefault(type),
    });
    return { ...draft, fields: [...draft.fields, field], selectedKey: key };
  };

const editField =
  (key: string, edit: (field: PlacedField) => PlacedField): Edit =>
  (draft) => ({ ...draft, fields: changed(draft.fields, key, (field) => ({ ...edit(field), isFound: false })) });

export const changeField = (key: string, changes: Partial<PlacedField>) =>
  editField(key, (field) => ({ ...field, ...changes }));

export const moveField = (key: string, x: number, y: number) =>
  editField(key, (field) => keptOnPage({ ...field, x, y }));

export const resizeField = (key: string, width: number, height: number) =>
  editField(key, (field) => resized(field, width, height));

export const giveField =
  (key: string, recipientKey: string): Edit =>
  (draft) => ({ ...changeField(key, { recipientKey, isGiven: true })(draft), activeKey: recipientKey });

export const selectField = ({ key, recipientKey, request_file_id }: PlacedField) =>
  set({ selectedKey: key, activeKey: recipientKey, documentId: request_file_id });

export const pressField =
  (field: PlacedField): Edit =>
  (draft) => ({ ...selectField(field)(draft), pressedKey: field.key });

export const removeField =
  (key: string): Edit =>
  (draft) => ({ ...draft, fields: draft.fields.filter((field) => field.key !== key), selectedKey: undefined });
