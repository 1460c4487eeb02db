import { useEffect, useEffectEvent, useInsertionEffect, useRef, useState } from 'react';
import { ApiError, describeApiError } from '../lib/requests/api-error';
import { pagesOf } from './signature-fields';
import type { RequestDocument } from './signature-records';

const keyOf = (documentId: number, page: number) => `${documentId}-${page}`;

/** Gives the object address of one page's image. */
type FetchPage = (documentId: number, page: number) => Promise<string>;
type Pass = { cache: Map<string, string>; onImage: () => void; isStopped: boolean };

/**
 * Fetches the missing pages one at a time. A refusal ends its document, and a lost connection the whole pass. Gives the
 * reason why a page is still missing.
 */
async function fetchMissing(documents: RequestDocument[], fetchPage: FetchPage, pass: Pass) {
  let why: string | null = null;
  for (const document of documents) {
    try {
      for (const page of pagesOf(document)) {
        if (pass.isStopped) return null;
        if (pass.cache.has(keyOf(document.id, page))) continue;
        const address = await fetchPage(document.id, page);
        if (pass.isStopped) {
          URL.revokeObjectURL(address);
          return null;
        }
        pass.cache.set(keyOf(document.id, page), address);
        pass.onImage();
      }
    } catch (failure) {
      why ??= describeApiError(failure);
      if (failure instanceof ApiError && failure.status === 0) break;
    }
  }
  return why;
}

/** The page images of a request's documents. Each shows as soon as it has arrived, and is fetched only once. */
export function useDocumentPages(documents: RequestDocument[], fetchPage: FetchPage) {
  const cache = useRef(new Map<string, string>());
  const [images, setImages] = useState<Record<string, string>>({});
  const [attempt, setAttempt] = useState(0);
  const [ended, setEnded] = useState<{ run: string; error: string | null }>();
  // Fields change the documents all the time, but only other pages call for a new pass.
  const run = JSON.stringify([attempt, documents.map(({ id, page_count }) => [id, page_count])]);

  const start = useEffectEvent((pass: Pass) => fetchMissing(documents, fetchPage, pass));
  useEffect(() => {
    const onImage = () => setImages(Object.fromEntries(cache.current));
    const pass = { cache: cache.current, onImage, isStopped: false };
    void start(pass).then((error) => {
      if (!pass.isStopped) setEnded({ run, error });
    });
    return () => {
      pass.isStopped = true;
    };
  }, [run]);

  // An ordinary effect also ends when a screen is only hidden, and that screen would come back with revoked addresses.
  useInsertionEffect(() => {
    const addresses = cache.current;
    return () => {
      for (const address of addresses.values()) URL.revokeObjectURL(address);
      addresses.clear();
    };
  }, []);

  return {
    imageOf: (documentId: number, page: number) => images[keyOf(documentId, page)],
    /** Why some pages are missing. */
    error: ended?.run === run ? ended.error : null,
    retry: () => setAttempt(attempt + 1),
  };
}
