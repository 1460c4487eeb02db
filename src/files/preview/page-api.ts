import { apiGet, sendSignedIn, type TokenGetter } from '../../lib/requests/api';
import { ApiError, errorFromResponse, UNREACHABLE } from '../../lib/requests/api-error';

export const getPageInfo = (fileId: number, getToken: TokenGetter) =>
  apiGet<{ page_count: number }>(`/files/${fileId}/page-info`, getToken);

function unreachable(): never {
  throw new ApiError(0, UNREACHABLE);
}

/** Gives an object address of the page image at `path`. The caller revokes it. */
export async function fetchPageAt(path: string, getToken: TokenGetter): Promise<string> {
  const answer = await sendSignedIn(path, { headers: { Accept: 'image/png' } }, getToken).catch(unreachable);
  if (!answer.ok) {
    const error = await errorFromResponse(answer);
    throw error.code ? error : new ApiError(answer.status, 'This page could not be loaded');
  }
  // The fixed type keeps an answer from becoming a page of this site when the image is opened in a tab.
  return URL.createObjectURL(new Blob([await answer.arrayBuffer().catch(unreachable)], { type: 'image/png' }));
}

export const fetchPageImage = (fileId: number, index: number, getToken: TokenGetter) =>
  fetchPageAt(`/files/${fileId}/pages/${index}`, getToken);
