import { useState } from 'react';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { normalizeRole } from '../../state/roles';
import { type AccessGrant, type AccessPatch, grantsToSave, sharePeopleFor, type Visibility } from '../../state/sharing';
import { useViewer } from '../use-viewer';

type Start = { visibility: Visibility; owners: string[]; grants: AccessGrant[] };

/** Who owns something and who may open it, while somebody is changing that in a dialog. */
export function useAccessDraft(user: WorkspaceUser, teamMembers: TeamMember[], start: (viewerId: string) => Start) {
  const viewer = useViewer(user, teamMembers);
  const people = sharePeopleFor(teamMembers, viewer, normalizeRole(user.role));
  const grantOf = (id: string): AccessGrant => {
    const person = people.find((one) => one.id === id);
    return { userId: id, name: person?.name ?? '', role: normalizeRole(person?.role) };
  };
  const [{ visibility, owners, grants }, setDraft] = useState(() => {
    const first = start(viewer.id);
    // Whoever changes the access can open it themselves.
    return first.grants.length === 0 && viewer.id ? { ...first, grants: [grantOf(viewer.id)] } : first;
  });
  const change = (changes: Partial<Start>) => setDraft((draft) => ({ ...draft, ...changes }));
  const lockedIds = [viewer.id, ...owners];

  return {
    viewer,
    owners,
    /** What the server is asked for; the owners go along where they are to be replaced. */
    patch(withOwners: boolean): AccessPatch {
      const access = grantsToSave(lockedIds, grants, people).filter(({ userId }) => !owners.includes(userId));
      return {
        visibility,
        ...(visibility === 'private' && { access }),
        ...(withOwners && { ownerUserIds: owners }),
      };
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
        // Who no longer owns it can still open it, until somebody unticks them.
        const left = owners.filter((id) => !next.includes(id) && !grants.some(({ userId }) => userId === id));
        change({ owners: next, grants: [...grants, ...left.map(grantOf)] });
      },
    },
  };
}
