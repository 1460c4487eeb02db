import { keptOnPage } from '../../files/preview/page-geometry';
import { answerLost } from '../../lib/requests/link-call';
import { mayHaveArrived, writeOnce } from '../../lib/requests/write-once';
import { objectAddress } from '../../lib/untrusted/object-address';
import { defaultFieldSize, type FieldType, fieldRequiredByDefault } from '../signature-fields';
import type { SignatureField, SigningRecord } from '../signature-records';
import { callSigning, getSigningRecord, readSigningRecord } from './signing-link';
import { allFields, endStateOf, type FieldValues, type StoredField } from './signing-rules';

type SignerWrite<Answer> = Parameters<typeof callSigning>[1] & {
  adds?: boolean;
  read: (answer: Response) => Promise<Answer>;
  /** Gives the write's result if the record shows that it has arrived. */
  find: (record: SigningRecord) => Answer | false | undefined;
};

/** Sends a write. When its answer is lost, the record tells whether it has arrived. */
function write<Answer>(token: string, { adds = false, read, find, ...call }: SignerWrite<Answer>) {
  async function check() {
    const answer = find(await getSigningRecord(token));
    return answer ? { answer } : ('missing' as const);
  }
  async function send() {
    try {
      return await read(await callSigning(token, call));
    } catch (failure) {
      if (mayHaveArrived(failure)) throw failure;
      // The same link may be open in another tab, where this was done already.
      const answer = await getSigningRecord(token).then(find, () => undefined);
      if (answer) return answer;
      throw failure;
    }
  }
  const place = `${call.method} /sign/${token}${call.path ?? ''}`;
  return writeOnce<Answer>({ place, body: call.body, adds, prepare: () => check, send }, null);
}

const readNothing = async () => true;

export const confirmAndSign = (token: string, values: FieldValues) =>
  write<SigningRecord>(token, {
    method: 'POST',
    body: { values },
    // A signature is final: other values never replace those of an attempt that has arrived.
    adds: true,
    failureText: 'The signature could not be saved',
    read: readSigningRecord,
    find: (record) => (record.status === 'completed' || record.active_signer?.status === 'signed') && record,
  });

export const declineSigning = (token: string) =>
  write(token, {
    method: 'POST',
    path: '/decline',
    failureText: 'Your decision to decline could not be saved. Try again.',
    read: readNothing,
    find: (record) => endStateOf(record) === 'declined',
  });

type NewField = { documentId: number; type: FieldType; page: number; x: number; y: number };

/** `known` are the fields from before, so that an older, equal field is not taken for the new one. */
export const addSignerField = (token: string, { documentId, type, page, x, y }: NewField, known: SignatureField[]) =>
  write<StoredField>(token, {
    method: 'POST',
    path: '/fields',
    body: {
      request_file_id: documentId,
      page,
      ...keptOnPage({ x, y, ...defaultFieldSize(type) }),
      field_type: type,
      required: fieldRequiredByDefault(type),
    },
    adds: true,
    failureText: 'Could not add the field',
    read: (answer) => answer.json().catch(answerLost),
    find: ({ documents }) =>
      allFields(documents.filter(({ id }) => id === documentId)).find(
        (field) => field.added_by_signer && field.field_type === type && !known.some(({ id }) => id === field.id),
      ),
  });

export const saveFieldGeometry = (token: string, { id, x, y, width, height }: StoredField) =>
  callSigning(token, {
    method: 'PATCH',
    path: `/fields/${id}`,
    body: { x, y, width, height },
    failureText: 'Could not update the field',
  });

export const removeSignerField = (token: string, id: number) =>
  write(token, {
    method: 'DELETE',
    path: `/fields/${id}`,
    failureText: 'Could not remove the field',
    read: readNothing,
    find: ({ documents }) => !allFields(documents).some((field) => field.id === id),
  });

/** Gives an object address of a page's image. The caller revokes it. */
export async function fetchSigningPage(token: string, documentId: number, page: number) {
  const path = `/pages/${documentId}/${page}`;
  const answer = await callSigning(token, { path, failureText: 'Could not load the page' });
  return objectAddress(await answer.blob().catch(answerLost));
}
