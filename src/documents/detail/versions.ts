import { listFileVersions } from '../../files/file-api';
import type { TokenGetter } from '../../lib/requests/api';
import { wait } from '../../lib/wait';
import { listComments } from '../../records/comments/comment-list';

/** A document's versions, and the comments on all of them, oldest first. */
export async function listVersionsAndComments(fileId: number, getToken: TokenGetter) {
  const versions = await listFileVersions(fileId, getToken);
  const ids = versions.length > 0 ? versions.map(({ id }) => id) : [fileId];
  const lists = await Promise.all(ids.map((id) => listComments('file', id, getToken).catch(() => [])));
  const comments = lists
    .flat()
    .filter((comment, at, all) => all.findIndex(({ id }) => id === comment.id) === at)
    .sort((a, b) => Number(a.at > b.at) - Number(a.at < b.at));
  return { versions, comments };
}

/** The document server stores an edit a moment after it was asked to. Without a newer version than `newestId`, `id` stays. */
export async function awaitNewVersion(id: number, newestId: number, getToken: TokenGetter): Promise<number> {
  for (let tries = 0; tries < 15; tries++) {
    if (tries > 0) await wait(500);
    const versions = await listFileVersions(id, getToken).catch(() => null);
    if (!versions) break;
    const [latest] = versions;
    if (latest && latest.id !== newestId) return latest.id;
  }
  return id;
}
