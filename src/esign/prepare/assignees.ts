import type { TokenGetter } from '../../lib/requests/api';
import { suggestSignatureAssignees } from '../signature-api';
import type { AssigneeSuggestion, SignatureField } from '../signature-records';
import { type Edit, keyAt, keysOf, type PlacedField, type PrepareRecipient } from './draft';

const ROTATION_FIELD_TYPES = ['signature', 'initial', 'date'];

const compareFieldPosition = (a: SignatureField, b: SignatureField) =>
  a.request_file_id - b.request_file_id || a.page - b.page || a.y - b.y || a.x - b.x;

/** Assigns signatures, initials and dates to the recipients in turn. All other fields go to the first recipient. */
function assignInRotation(fields: PlacedField[], keys: string[]) {
  const dealt = fields.filter(({ field_type }) => ROTATION_FIELD_TYPES.includes(field_type)).sort(compareFieldPosition);
  return fields.map((field) => ({
    ...field,
    recipientKey: keyAt(keys, (Math.max(0, dealt.indexOf(field)) % keys.length) + 1),
  }));
}

/**
 * Applies the answer about the fields `askedKeys` and the recipients `keys` to the draft as it is by then. Fields that
 * were placed, moved or removed while the answer was awaited stay so.
 */
export const applySuggestion =
  (askedKeys: string[], keys: string[], answer: AssigneeSuggestion | null): Edit =>
  (draft) => {
    if (!keys.every((key) => keysOf(draft.recipients).includes(key))) return draft;
    const asked = draft.fields.filter(({ key }) => askedKeys.includes(key));
    const placedSince = draft.fields.filter(({ key }) => !askedKeys.includes(key));
    const entries = answer?.source === 'model' ? (answer.kept?.length ? answer.kept : (answer.assignments ?? [])) : [];
    // The map gives a field that the answer names twice one entry.
    const named = new Map(entries.map((entry) => [askedKeys[entry.index], entry]));
    named.delete(undefined);
    if (named.size === 0) return { ...draft, fields: [...assignInRotation(asked, keys), ...placedSince] };

    const kept = [...named].flatMap(([key, { signer_position, field_type }]) => {
      const field = asked.find((one) => one.key === key);
      if (!field) return [];
      return { ...field, recipientKey: keyAt(keys, signer_position), field_type: field_type || field.field_type };
    });
    return { ...draft, fields: [...kept, ...placedSince] };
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
  return applySuggestion(keysOf(fields), keysOf(recipients), answer);
}
