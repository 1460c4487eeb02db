// Both sides of a review add comments and versions. When an answer is lost, the review shows whether one has arrived.

import type { TokenGetter } from '../lib/requests/api';
import { writeOnce } from '../lib/requests/writes';
import type { Negotiation } from './review-records';

type Lists = Pick<Negotiation, 'comments' | 'versions'>;
type Calls<Review> = { path: string; read: () => Promise<Review | null>; send: () => Promise<Review> };

/** `equalRows` gives the rows of a review that look like the one being added. */
function addOnce<Review extends Lists>(
  { path, read, send }: Calls<Review>,
  body: unknown,
  equalRows: (review: Lists) => unknown[] | undefined,
  getToken: TokenGetter | null,
) {
  const count = (review: Lists | null) => equalRows(review ?? {})?.length ?? 0;
  async function prepare() {
    const before = await read().then(count, () => undefined);
    return async () => {
      const answer = await read();
      if (!answer || count(answer) <= (before ?? 0)) return 'missing' as const;
      return before === undefined ? ('unclear' as const) : { answer };
    };
  }
  return writeOnce({ place: `POST ${path}`, body, adds: true, prepare, send }, getToken);
}

export const commentOnce = <Review extends Lists>(calls: Calls<Review>, text: string, getToken: TokenGetter | null) =>
  addOnce(calls, text, ({ comments }) => comments?.filter(({ body }) => body.trim() === text.trim()), getToken);

/** A server may rename an uploaded file, so any new version counts as the upload. */
export const uploadOnce = <Review extends Lists>(calls: Calls<Review>, file: File, getToken: TokenGetter | null) =>
  addOnce(calls, [file.name, file.size, file.lastModified], ({ versions }) => versions, getToken);

export function uploadForm(file: File, authorName = '') {
  const form = new FormData();
  form.append('upload', file);
  if (authorName) form.append('author_name', authorName);
  return form;
}
