import type { EditorMode, OfficeEditorConfig } from '../../files/office/docs-api';
import { API_BASE_URL } from '../../lib/build-settings';
import { callLink } from '../../lib/requests/link-call';
import { writeOnce } from '../../lib/requests/write-once';
import { isApproved, type NegotiateLinkState } from '../review-records';
import { commentOnce, uploadForm, uploadOnce } from '../review-writes';
import { askLink, askReview, linkPath, readNegotiateLink } from './review-link';

/** A POST to the link, and the read that would show it. */
function posting(token: string, name: string, body: object, failureText: string) {
  const path = linkPath(token, `/${name}`);
  return {
    path,
    read: () => readNegotiateLink(token),
    send: () => askReview(path, { method: 'POST', body, failureText }),
  };
}

/** Sends a write that leads to a wanted state. `isDone` recognises that state when the answer is lost. */
function change({ path, read, send }: ReturnType<typeof posting>, isDone: (now: NegotiateLinkState) => boolean) {
  async function prepare() {
    // A second submission finds its state there already, which then says nothing about its arrival.
    const wasDone = await read().then(isDone, () => false);
    return async () => {
      const answer = await read();
      return isDone(answer) && !wasDone ? { answer } : ('missing' as const);
    };
  }
  return writeOnce({ place: `POST ${path}`, body: null, adds: false, prepare, send }, null);
}

export const commentNegotiateLink = (token: string, comment: { author_name: string; body: string }) =>
  commentOnce(posting(token, 'comments', comment, 'Could not post comment'), comment.body, null, comment.author_name);

export const uploadNegotiateLink = (token: string, file: File, authorName = '') =>
  uploadOnce(posting(token, 'files', uploadForm(file, authorName), 'Could not upload'), file, null, authorName);

export const acceptNegotiateLink = (token: string, author_name = '') =>
  change(posting(token, 'accept', { author_name }, 'Could not accept'), isApproved);

export const submitNegotiateLink = (token: string, author_name = '') =>
  change(posting(token, 'submit', { author_name }, 'Could not submit'), ({ ball }) => ball === 'us');

export const refreshNegotiateSummary = (token: string, author_name = '') =>
  posting(token, 'summary', { author_name }, 'Could not regenerate key points').send();

export const negotiateEditorConfig = (token: string, mode: EditorMode = 'edit', fileId?: number) =>
  askLink<OfficeEditorConfig>(linkPath(token, `/editor-config?mode=${mode}${fileId ? `&file_id=${fileId}` : ''}`), {
    failureText: 'Editor is not available',
    blankText: 'Could not open the editor',
  });

export const negotiateForceSave = (token: string): Promise<unknown> =>
  callLink(linkPath(token, '/editor-forcesave'), { method: 'POST', failureText: 'Could not save' });

/** The address of the current version's file, for a plain link. */
export const negotiateDownloadUrl = (token: string) => API_BASE_URL + linkPath(token, '/download');
