import { apiPostFile, type TokenGetter } from '../lib/requests/api';
import { type DocumentType, documentTypeOf, guessDocumentType, partyNameFromFileName } from './document-types';

export type DocumentSuggestion = {
  type: DocumentType;
  /** The client or vendor that the document seems to be about. */
  partyName?: string;
};

/** Asks the server to classify a file. */
async function classifyDocument(file: File, getToken: TokenGetter): Promise<DocumentSuggestion> {
  const { type, party_name } = await apiPostFile<{ type?: unknown; party_name?: unknown }>(
    '/contracts/classify',
    file,
    getToken,
  );
  const partyName = typeof party_name === 'string' ? party_name.trim() : '';
  return { type: documentTypeOf(type), partyName: partyName || undefined };
}

const PATIENCE_MS = 20_000;

/** Suggests a document's type and party. Falls back to the file name if the server fails or is slow. */
export async function suggestDocument(file: File, getToken: TokenGetter | null): Promise<DocumentSuggestion> {
  const partyName = partyNameFromFileName(file.name);
  const byName = { type: guessDocumentType(file.name), partyName };
  if (!getToken) return byName;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise<typeof byName>((resolve) => {
    timer = setTimeout(() => resolve(byName), PATIENCE_MS);
  });
  const read = classifyDocument(file, getToken).then(
    (found) => ({ type: found.type, partyName: found.partyName ?? partyName }),
    () => byName,
  );
  return Promise.race([read, tooLate]).finally(() => clearTimeout(timer));
}
