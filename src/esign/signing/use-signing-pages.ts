import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ApiError } from '../../lib/requests/api-error';
import { pagesOf } from '../signature-fields';
import type { SigningDocument } from '../signature-records';
import { fetchSigningPage } from './signing-api';

const keyOf = (documentId: number, page: number) => `${documentId}-${page}`;

type Pass = { cache: Map<string, string>; onImage: () => void; isStopped: boolean };

/** Fetches the missing pages one at a time. A refusal ends its document, and a lost connection the whole pass. */
async function fetchMissing(token: string, documents: SigningDocument[], pass: Pass) {
  for (const document of documents) {
    try {
      for (const page of pagesOf(document)) {
        if (pass.isStopped) return;
        if (pass.cache.has(keyOf(document.id, page))) continue;
        const address = await fetchSigningPage(token, document.id, page);
        if (pass.isStopped) return URL.revokeObjectURL(address);
        pass.cache.set(keyOf(document.id, page), address);
        pass.onImage();
      }
    } catch (failure) {
      if (failure instanceof ApiError && failure.status === 0) return;
    }
  }
}

/** The page images of one signing link. Each shows as soon as it has arrived, and is fetched only once. */
export function useSigningPages(token: string, documents: SigningDocument[]) {
  const cache = useRef(new Map<string, string>());
  const [images, setImages] = useState<Record<string, string>>({});
  const [attempt, setAttempt] = useState(0);
  const [endedRun, setEndedRun] = useState('');
  // Fields change the documents all the time, but only other pages call for a new pass.
  const run = JSON.stringify([attempt, documents.map(({ id, page_count }) => [id, page_count])]);

  const start = useEffectEvent((pass: Pass) => fetchMissing(token, documents, pass));
  useEffect(() => {
    const onImage = () => setImages(Object.fromEntries(cache.current));
    const pass = { cache: cache.current, onImage, isStopped: false };
    void start(pass).then(() => {
      if (!pass.isStopped) setEndedRun(run);
    });
    return () => {
      pass.isStopped = true;
    };
  }, [run]);

  useEffect(() => {
    const addresses = cache.current;
    return () => {
      for (const address of addresses.values()) URL.revokeObjectURL(address);
      addresses.clear();
    };
  }, []);

  const imageOf = (documentId: number, page: number) => images[keyOf(documentId, page)];
  return {
    imageOf,
    hasGaps: endedRun === run && documents.some((one) => pagesOf(one).some((page) => !imageOf(one.id, page))),
    retry: () => setAttempt(attempt + 1),
  };
}
