import type { TokenGetter } from '../../lib/requests/api';
import { ApiError } from '../../lib/requests/api-error';
import { holds } from '../../lib/requests/holds';
import { apiChange, apiCreate, apiRemove, rowOf } from '../../lib/requests/writes';
import { type CommentSubject, commentsOf, listComments, subjects } from './comment-list';

/** Runs before every new comment, as the place to offer a chat for the record. It offers none. */
async function beforeComment(_subject: CommentSubject, _id: number, _getToken: TokenGetter) {}

export async function addComment(
  subject: CommentSubject,
  id: number,
  body: string,
  getToken: TokenGetter,
  mentions: string[] = [],
) {
  await beforeComment(subject, id, getToken);
  return apiCreate(commentsOf(subject, id), { body, mentions }, getToken, {
    read: () => listComments(subject, id, getToken),
    isLike: (row) => holds(row, { subject_type: subject, subject_id: id, body }),
    authorOf: ({ author_user_id }) => author_user_id,
  });
}

/** The comments of the record that a comment belongs to. */
function listAround(commentId: number, getToken: TokenGetter) {
  const subject = subjects.get(commentId);
  if (!subject) throw new ApiError(403, 'The record of this comment is not known.');
  return listComments(...subject, getToken);
}

export const editComment = (id: number, body: string, getToken: TokenGetter, mentions: string[] = []) =>
  apiChange('PATCH', `/comments/${id}`, { body, mentions }, getToken, {
    read: async () => rowOf(await listAround(id, getToken), id),
    isDone: (row) => holds(row.body, body),
  });
export const deleteComment = (id: number, getToken: TokenGetter) =>
  apiRemove(`/comments/${id}`, getToken, async () => (await listAround(id, getToken)).some((row) => row.id === id));
