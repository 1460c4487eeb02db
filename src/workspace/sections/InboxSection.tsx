/*
 * Connects the inbox suggestions to the workspace. It passes in the viewer and the team, and hands
 * what happens there back to the store: an added suggestion, the brief that the home shows, and
 * requests to open a record or the Google settings.
 */
import { InboxSuggestions } from '../../intake/suggestions/InboxSuggestions';
import type { TokenGetter } from '../../lib/requests/api';
import { useViewer } from '../../records/use-viewer';
import { normalizeRole } from '../../state/roles';
import { openGoogleSettings, takeAddedSuggestion } from '../actions/inbox';
import { openRecordBySubject } from '../place/way-back';
import { useHandle, useWorkspace } from '../workspace';

export function InboxSection({ getToken }: { getToken: TokenGetter }) {
  const w = useHandle();
  const user = useWorkspace(({ data }) => data.user);
  const teamMembers = useWorkspace(({ data }) => data.teamMembers);
  // Used as the React key, so a changed value mounts the suggestions anew and drops the state they
  // held.
  const key = useWorkspace((state) => state.inboxSectionKey);
  return (
    <InboxSuggestions
      key={key}
      getToken={getToken}
      viewer={useViewer(user, teamMembers)}
      teamMembers={teamMembers}
      viewerRole={normalizeRole(user.role)}
      onOpenRecord={(type, id) => openRecordBySubject(w, type, id)}
      onAdded={(result) => takeAddedSuggestion(w, result)}
      onConnectGoogle={() => openGoogleSettings(w)}
      onBrief={(inboxBrief) => w.setState({ inboxBrief })}
    />
  );
}
