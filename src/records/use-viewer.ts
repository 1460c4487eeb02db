import { useAuth } from '../auth/AuthProvider';
import type { TeamMember, WorkspaceUser } from '../state/data';
import { fullName, type Viewer, viewerIdFor } from '../state/sharing';

/** The signed-in user's id and name, as the sharing rules need them. */
export function useViewer(user: Pick<WorkspaceUser, 'firstName' | 'lastName'>, members: TeamMember[]): Viewer {
  const { me } = useAuth();
  return { id: viewerIdFor(me?.user.id, user, members), name: fullName(user) };
}
