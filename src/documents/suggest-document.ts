import { classifyDocument, type DocumentSuggestion } from '../contracts/classify-document';
import { guessDocumentType, partyNameFromFileName } from '../contracts/document-types';
import type { TokenGetter } from '../lib/requests/api';
import { withinTime } from '../lib/wait';

const PATIENCE_MS = 20_000;

/** Suggests a document's type and party. Falls back to the file name if the server fails or is slow. */
export async function suggestDocument(file: File, getToken: TokenGetter | null): Promise<DocumentSuggestion> {
  const partyName = partyNameFromFileName(file.name);
  const byName = { type: guessDocumentType(file.name), partyName };
  if (!getToken) return byName;
  const read = classifyDocument(file, getToken).then(
    (found) => ({ type: found.type, partyName: found.partyName ?? partyName }),
    () => byName,
  );
  return withinTime(PATIENCE_MS, read, byName);
}
