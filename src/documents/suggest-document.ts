import { classifyDocument, type DocumentSuggestion } from '../contracts/classify-document';
import { guessDocumentType, partyNameFromFileName } from '../contracts/document-types';
import type { TokenGetter } from '../lib/requests/api';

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
