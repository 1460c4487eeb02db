import { describeApiError } from '../../lib/requests/api-error';
import { mentionedNames } from '../../records/comments/mentioned-names';
import type { PlatformData } from '../../state/data';
import { isLiveId } from '../../state/ids';
import { mentionMembers } from '../lists/shown';
import { showNotice } from '../notice';
import type { Workspace } from '../state';

// The steps around a request that the actions of all records share.

/** The token getter for a record on the server. A sample record has none. */
export const tokenFor = (w: Workspace, id: string) => (isLiveId(id) ? w.getState().server?.getToken : undefined);

export const changeSample = (w: Workspace, change: (data: PlatformData) => PlatformData) =>
  w.setState(({ data }) => ({ data: change(data) }));

/** Shows a request's failure as a notice, and passes it on. */
export const withFailureNotice = <Answer>(
  w: Workspace,
  request: Promise<Answer>,
  describe: (failure: unknown) => string = describeApiError,
) =>
  request.catch((failure) => {
    showNotice(w, describe(failure), 'error');
    throw failure;
  });

/** Resolves to whether a request succeeded. Its failure shows as a notice. */
export const succeeds = (w: Workspace, request: Promise<unknown>) =>
  withFailureNotice(w, request).then(
    () => true,
    () => false,
  );

/** The names of the members whom a comment mentions. */
export const mentionsIn = (w: Workspace, text: string) => mentionedNames(text, mentionMembers(w.getState()));
