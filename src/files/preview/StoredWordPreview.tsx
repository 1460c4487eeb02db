import { useAuth } from '../../auth/AuthProvider';
import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { fileDownloadUrl } from '../file-api';
import { convertWord, WordView } from './WordPreview';

const isOldFormat = (filename: string) => /\.doc$/i.test(filename);

async function readStoredFile(fileId: number, filename: string, getToken: TokenGetter) {
  if (isOldFormat(filename)) {
    throw new Error(
      'Preview works for .docx. Open Edit when the document editor is configured, or download this file.',
    );
  }
  const answer = await fetch(await fileDownloadUrl(fileId, getToken, true)).catch(() => null);
  if (!answer?.ok) throw new Error('The document could not be downloaded for preview');
  return convertWord(await answer.arrayBuffer());
}

/** A stored Word file as simplified text. */
export function StoredWordPreview({ fileId, filename }: { fileId: number; filename: string }) {
  const { getToken } = useAuth();
  const html = useLoad(getToken && (() => readStoredFile(fileId, filename, getToken)), [fileId, getToken]);
  return <WordView html={html} wayOut={`You can still download ${filename}.`} canRetry={!isOldFormat(filename)} />;
}
