// Both sides of a review add comments and versions. When an answer is lost, the review shows whether one has arrived.

import type { TokenGetter } from '../lib/requests/api';
import { addOnce } from '../lib/requests/write-once';
import type { Negotiation, ReviewComment, ReviewVersion } from './review-records';

type Lists = Pick<Negotiation, 'comments' | 'versions'>;
type Calls<Review> = { path: string; read: () => Promise<Review | null>; send: () => Promise<Review> };

/** The rows of a review's list, each with the whole review. */
const rowsIn = <Review, Row>(review: Review | null, list: (review: Review) => Row[]) =>
  review ? list(review).map((row) => ({ ...row, review })) : [];

/** `author` is the name that a visitor has typed. Members are known by their sign-in. */
export async function commentOnce<Review extends Lists>(
  { path, read, send }: Calls<Review>,
  text: string,
  getToken: TokenGetter | null,
  author?: string,
) {
  type Row = { review: Review } & Partial<ReviewComment>;
  const { review } = await addOnce<Row>(`POST ${path}`, text, getToken, {
    read: async () => rowsIn(await read(), ({ comments }) => comments),
    isLike: ({ body }) => body?.trim() === text.trim(),
    shows: { author },
    authorOf: (row) => getToken && row.author,
    send: async () => ({ review: await send() }),
  });
  return review;
}

/** Nobody goes on without the comment that they have typed: it may hold the condition under which they agree. */
export function demandPosted(typedComment: string) {
  if (typedComment.trim()) throw new Error('Your comment is not posted yet. Post it first, or empty its field.');
}

/** A server may rename an uploaded file, so any new version may be the upload. */
export async function uploadOnce<Review extends Lists>(
  { path, read, send }: Calls<Review>,
  file: File,
  getToken: TokenGetter | null,
  actor?: string,
) {
  type Row = { review: Review } & Partial<ReviewVersion>;
  const { review } = await addOnce<Row>(`POST ${path}`, [file.name, file.size, file.lastModified], getToken, {
    read: async () => rowsIn(await read(), ({ versions }) => versions),
    isLike: () => true,
    shows: { filename: file.name, actor },
    authorOf: (row) => getToken && row.actor,
    send: async () => ({ review: await send() }),
  });
  return review;
}

export function uploadForm(file: File, authorName = '') {
  const form = new FormData();
  form.append('upload', file);
  if (authorName) form.append('author_name', authorName);
  return form;
}
