import { apiPostFile, type TokenGetter } from '../lib/requests/api';
import { type DocumentType, documentTypeOf } from './document-types';

export type DocumentSuggestion = {
  type: DocumentType;
  /** The client or vendor that the document seems to be about. */
  partyName?: string;
};

/** Asks the server to classify a file. */
export async function classifyDocument(file: File, getToken: TokenGetter): Promise<DocumentSuggestion> {
  const { type, party_name } = await apiPostFile<{ type?: unknown; party_name?: unknown }>(
    '/contracts/classify',
    file,
    getToken,
  );
  const partyName = typeof party_name === 'string' ? party_name.trim() : '';
  return { type: documentTypeOf(type), partyName: partyName || undefined };
}
