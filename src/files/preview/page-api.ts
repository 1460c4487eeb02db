import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { apiGetBytes } from '../../lib/requests/bytes';
import { objectAddress } from '../../lib/untrusted/object-address';

export const getPageInfo = (fileId: number, getToken: TokenGetter) =>
  apiGet<{ page_count: number }>(`/files/${fileId}/page-info`, getToken);

/** Gives an object address of a page's image, counted from 0. The caller revokes it. */
export async function fetchPageImage(fileId: number, index: number, getToken: TokenGetter) {
  const ask = { accept: 'image/png', failureText: 'This page could not be loaded' };
  return objectAddress(await apiGetBytes(`/files/${fileId}/pages/${index}`, getToken, ask));
}
