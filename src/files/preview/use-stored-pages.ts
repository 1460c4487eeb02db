import { useAuth } from '../../auth/AuthProvider';
import { useLoad } from '../../kit/use-load';
import { fetchPageImage, getPageInfo } from './page-api';
import { usePageImages } from './use-page-images';

/** The pages of a stored PDF. `pages` is empty until their number is known, and then holds each page's image so far. */
export function useStoredPages(fileId: number) {
  const { getToken } = useAuth();
  const info = useLoad(getToken && (() => getPageInfo(fileId, getToken)), [fileId, getToken]);
  const count = info.value ? Math.max(1, info.value.page_count) : 0;
  const { images, error, retry } = usePageImages({
    key: fileId,
    count,
    fetchPage: getToken && ((index) => fetchPageImage(fileId, index, getToken)),
  });
  return {
    pages: Array.from({ length: count }, (_, index) => ({ index, image: images[index] })),
    error: info.error ?? error,
    retry: info.error ? info.reload : retry,
  };
}
