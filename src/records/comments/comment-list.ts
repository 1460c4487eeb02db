import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { liveId } from '../../state/ids';
import type { PlatformComment } from '../../state/work';

const PATHS = {
  work: '/works',
  bill: '/bills',
  company: '/companies',
  file: '/files',
  expense_report: '/expense-reports',
};
export type CommentSubject = keyof typeof PATHS;

export type ApiComment = {
  id: number;
  subject_type: CommentSubject;
  subject_id: number;
  /** The name of the commented record, present in lists that span several records. */
  subject_name?: string | null;
  author: string | null;
  author_user_id: number | null;
  at: string;
  body: string;
  /** The names of the mentioned people, not their ids. */
  mentions: string[] | null;
};

/** The record of each comment that has been shown. The API reads comments only by their record, never by their id. */
export const subjects = new Map<number, [CommentSubject, number]>();

export function toPlatformComment(row: ApiComment, workId = ''): PlatformComment {
  subjects.set(row.id, [row.subject_type, row.subject_id]);
  const workName = (row.subject_type === 'work' && row.subject_name) || undefined;
  return {
    id: `${row.subject_type}-comment-${row.id}`,
    workId: workName ? liveId(row.subject_id) : workId,
    author: row.author || '—',
    at: row.at,
    workName,
    body: row.body,
    mentions: row.mentions ?? [],
    commentId: row.id,
    authorUserId: row.author_user_id ?? null,
  };
}

export const commentsOf = (subject: CommentSubject, id: number) => `${PATHS[subject]}/${id}/comments`;

export const listComments = (subject: CommentSubject, id: number, getToken: TokenGetter) =>
  apiGet<ApiComment[]>(commentsOf(subject, id), getToken);
