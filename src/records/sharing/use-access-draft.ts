import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { may } from '../../state/roles';
import { type AccessGrant, type AccessPatch, grantsToSave, sharePeopleFor, type Visibility } from '../../state/sharing';
import { useViewer } from '../use-viewer';

type Start = { visibility: Visibility; owners: string[]; grants: AccessGrant[] };

/** Holds the unsaved owners and access of a record while a dialog edits them. */
export function useAccessDraft(user: WorkspaceUser, teamMembers: TeamMember[], start: (viewerId: string) => Start) {
  const { me } = useAuth();
  const viewer = useViewer(user, teamMembers);
  const people = sharePeopleFor(teamMembers, viewer, user.role);
  const grantOf = (id: string): AccessGrant => {
    const person = people.find((one) => one.id === id);
    return { userId: id, name: person?.name ?? '', role: person?.role ?? '' };
  };
  const [{ visibility, owners, grants }, setDraft] = useState(() => {
    const first = start(viewer.id);
    // Without any grants, the viewer starts out ticked, so that they keep access.
    return first.grants.length === 0 && viewer.id ? { ...first, grants: [grantOf(viewer.id)] } : first;
  });
  const change = (changes: Partial<Start>) => setDraft((draft) => ({ ...draft, ...changes }));
  const lockedIds = [viewer.id, ...owners];

  return {
    viewer,
    isAdministrator: may('manage_users_roles', me?.user ?? user),
    owners,
    /** Builds the change to save. `withOwners` also replaces the owners. */
    patch(withOwners: boolean): AccessPatch {
      const chosen: AccessPatch = { visibility };
      if (visibility === 'private') {
        chosen.access = grantsToSave(lockedIds, grants, people).filter(({ userId }) => !owners.includes(userId));
      }
      if (withOwners) chosen.ownerUserIds = owners;
      return chosen;
    },
    editor: {
      visibility,
      onVisibility: (next: Visibility) => change({ visibility: next }),
      people,
      grants,
      onGrants: (next: AccessGrant[]) => change({ grants: next }),
      lockedIds,
      ownerIds: owners,
      onOwners(next: string[]) {
        // A removed owner keeps access until somebody unticks them.
        const left = owners.filter((id) => !next.includes(id) && !grants.some(({ userId }) => userId === id));
        change({ owners: next, grants: [...grants, ...left.map(grantOf)] });
      },
    },
  };
}
