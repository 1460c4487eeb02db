import { useAuth } from '../../auth/AuthProvider';
import { usePageImages } from '../../files/preview/use-page-images';
import type { TokenGetter } from '../../lib/requests/api';
import { signaturePageImage } from '../signature-api';
import { pagesOf } from '../signature-fields';
import type { SignatureRequest } from '../signature-records';

type Page = { documentId: number; page: number };

/** A failure ends only its own document: that page and the later ones get an empty address. */
function pageFetcher(requestId: number, pages: Page[], getToken: TokenGetter) {
  const failed = new Set<number>();
  return async (index: number) => {
    const wanted = pages[index];
    if (!wanted || failed.has(wanted.documentId)) return '';
    return signaturePageImage(requestId, wanted.documentId, wanted.page, getToken).catch(() => {
      failed.add(wanted.documentId);
      return '';
    });
  };
}

/** Loads the blank pages of all documents in order, and gives the function that finds a page's image. */
export function useRequestPages(request?: SignatureRequest) {
  const { getToken } = useAuth();
  const pages = (request?.documents ?? []).flatMap((document) =>
    pagesOf(document).map((page) => ({ documentId: document.id, page })),
  );
  const { images } = usePageImages({
    key: request?.id ?? 0,
    count: pages.length,
    fetchPage: request && getToken ? pageFetcher(request.id, pages, getToken) : null,
  });
  return (documentId: number, page: number) =>
    images[pages.findIndex((one) => one.documentId === documentId && one.page === page)];
}
