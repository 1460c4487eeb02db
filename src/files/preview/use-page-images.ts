import { useEffectEvent, useInsertionEffect, useState } from 'react';
import { describeApiError } from '../../lib/requests/api-error';

type PageImagesOptions = {
  /** Names the document: when it changes, the images are gone at once and are fetched anew. */
  key: string | number;
  count: number;
  /** Gives the object address of one page, counted from 0. While it is null, nothing is fetched. */
  fetchPage: ((index: number) => Promise<string>) | null;
};

type Loaded = { run: string | null; images: string[]; error: string | null };

/** Fetches pages in order up to the first failure. The function it returns stops that and revokes every address. */
function fetchInOrder(
  count: number,
  fetchPage: (index: number) => Promise<string>,
  report: (images: string[], error: string | null) => void,
) {
  const images: string[] = [];
  let isStopped = false;
  async function fetchAll() {
    while (images.length < count) {
      const address = await fetchPage(images.length);
      if (isStopped) return URL.revokeObjectURL(address);
      images.push(address);
      report([...images], null);
    }
  }
  fetchAll().catch((failure) => {
    if (!isStopped) report([...images], describeApiError(failure));
  });
  return () => {
    isStopped = true;
    for (const address of images) URL.revokeObjectURL(address);
  };
}

/** Loads a document's page images one after another. `images[n]` is there as soon as page n has arrived. */
export function usePageImages({ key, count, fetchPage }: PageImagesOptions) {
  const [attempt, setAttempt] = useState(0);
  const run = fetchPage && `${key} ${count} ${attempt}`;
  const fresh: Loaded = { run, images: [], error: null };
  const [kept, setLoaded] = useState(fresh);
  if (kept.run !== run) setLoaded(fresh);

  const start = useEffectEvent(
    () => fetchPage && fetchInOrder(count, fetchPage, (images, error) => setLoaded({ run, images, error })),
  );
  // Other effects also end while a screen is only hidden, and it would come back with revoked addresses.
  useInsertionEffect(() => (run && start()) || undefined, [run]);

  const { images, error } = kept.run === run ? kept : fresh;
  return { images, error, retry: () => setAttempt((before) => before + 1) };
}
