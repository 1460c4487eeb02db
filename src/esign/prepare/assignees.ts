import type { TokenGetter } from '../../lib/requests/api';
import { suggestSignatureAssignees } from '../signature-api';
import type { AssigneeSuggestion, SignatureField } from '../signature-records';
import { type Edit, keyAt, keysOf, type PlacedField, type PrepareRecipient } from './draft';

const ROTATION_FIELD_TYPES = ['signature', 'initial', 'date'];

const compareFieldPosition = (a: SignatureField, b: SignatureField) =>
  a.request_file_id - b.request_file_id || a.page - b.page || a.y - b.y || a.x - b.x;

/** A recipient whom the sender has chosen by hand stays. */
const assign = (field: PlacedField, recipientKey: string) => (field.isGiven ? field : { ...field, recipientKey });

/**
 * Assigns signatures, initials and dates to the recipients in turn, each type by itself: the first signature and the
 * first date belong together. All other fields go to the first recipient.
 */
function assignInRotation(fields: PlacedField[], keys: string[]) {
  const inOrder = [...fields].sort(compareFieldPosition);
  return fields.map((field) => {
    const { field_type } = field;
    const alike = inOrder.filter((one) => one.field_type === field_type);
    const turn = ROTATION_FIELD_TYPES.includes(field_type) ? alike.indexOf(field) % keys.length : 0;
    return assign(field, keyAt(keys, turn + 1));
  });
}

/** The fields that a model keeps, or else its signer for each field. The answers of other sources are not followed. */
function usableEntries(answer: AssigneeSuggestion | null) {
  if (answer?.source !== 'model') return [];
  if (answer.kept?.length) return answer.kept;
  return answer.assignments ?? [];
}

/**
 * Applies the answer about the fields `asked` and the recipients `keys` to the draft as it is by then. Fields that were
 * placed, changed or removed while the answer was awaited stay so.
 */
export const applySuggestion =
  (asked: PlacedField[], keys: string[], answer: AssigneeSuggestion | null): Edit =>
  (draft) => {
    if (!keys.every((key) => keysOf(draft.recipients).includes(key))) return draft;
    // The map gives a field that the answer names twice one entry.
    const named = new Map(usableEntries(answer).map((entry) => [asked[entry.index]?.key, entry]));
    named.delete(undefined);
    if (named.size === 0) {
      const askedKeys = keysOf(asked);
      const dealt = draft.fields.filter(({ key }) => askedKeys.includes(key));
      const placedSince = draft.fields.filter(({ key }) => !askedKeys.includes(key));
      return { ...draft, fields: [...assignInRotation(dealt, keys), ...placedSince] };
    }

    const kept = [...named].flatMap(([key, { signer_position, field_type }]) => {
      const field = draft.fields.find((one) => one.key === key);
      if (!field) return [];
      return { ...assign(field, keyAt(keys, signer_position)), field_type: field_type || field.field_type };
    });
    // The answer drops the fields that it leaves out, but none that was placed or changed by hand.
    const madeByHand = draft.fields.filter(({ key, isFound }) => !isFound && !named.has(key));
    return { ...draft, fields: [...kept, ...madeByHand] };
  };

/** Asks the server who should mark each field. Without a usable answer, the recipients get the fields in turn. */
export async function suggestAssignees(
  requestId: number,
  recipients: PrepareRecipient[],
  fields: PlacedField[],
  getToken: TokenGetter,
): Promise<Edit> {
  const question = {
    signers: recipients.map(({ name, email }) => ({ name: name.trim(), email: email.trim() })),
    fields: fields.map(({ field_type, label, section, page, x, y }) => ({
      field_type,
      label: label ?? '',
      section: section ?? '',
      page,
      x,
      y,
    })),
  };
  const answer = await suggestSignatureAssignees(requestId, question, getToken).catch(() => null);
  return applySuggestion(fields, keysOf(recipients), answer);
}
