import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { apiGetBytes } from '../../lib/requests/bytes';
import { objectAddress } from '../../lib/untrusted/object-address';

export const getPageInfo = (fileId: number, getToken: TokenGetter) =>
  apiGet<{ page_count: number }>(`/files/${fileId}/page-info`, getToken);

/** Gives an object address of the page image at `path`. The caller revokes it. */
async function fetchPageAt(path: string, getToken: TokenGetter): Promise<string> {
  const ask = { accept: 'image/png', failureText: 'This page could not be loaded' };
  return objectAddress(await apiGetBytes(path, getToken, ask));
}

export const fetchPageImage = (fileId: number, index: number, getToken: TokenGetter) =>
  fetchPageAt(`/files/${fileId}/pages/${index}`, getToken);
