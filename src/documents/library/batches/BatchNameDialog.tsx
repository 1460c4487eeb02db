import { useState } from 'react';
import type { DocumentSharing } from '../../../esign/last-sharing';
import { TextField } from '../../../kit/fields/Field';
import { Note } from '../../../kit/Note';
import { FormDialog } from '../../../kit/pop-ups/FormDialog';
import { ShareAccessEditor } from '../../../records/sharing/ShareAccessEditor';
import type { TeamMember } from '../../../state/data';
import type { Role } from '../../../state/roles';
import { type AccessGrant, grantsToSave, sharePeopleFor, type Viewer, type Visibility } from '../../../state/sharing';

type BatchNameDialogProps = {
  /** The number of documents being sent. */
  count: number;
  name: string;
  onChange: (name: string) => void;
  /** How the documents were shared last. If that could not be read, they are private without `access`. */
  startsWith: DocumentSharing;
  teamMembers: TeamMember[];
  viewer: Viewer;
  viewerRole: Role;
  onCancel: () => void;
  /** Only a private batch has `access`. */
  onContinue: (batch: { name: string; visibility: Visibility; access?: AccessGrant[] }) => void;
};

/** Asks for the name of a send for e-signature, and who may see it. */
export function BatchNameDialog(props: BatchNameDialogProps) {
  const { count, name, onChange, startsWith, teamMembers, viewer, viewerRole, onCancel, onContinue } = props;
  const { access: grantsBefore = [] } = startsWith;
  const [visibility, setVisibility] = useState(startsWith.visibility);
  const [grants, setGrants] = useState(grantsBefore);
  const people = sharePeopleFor(teamMembers, viewer, viewerRole);
  const lockedIds = viewer.id ? [viewer.id] : [];
  const isPrivate = visibility === 'private';
  const isOnlyViewer = (access: AccessGrant[]) => access.every(({ userId }) => userId === viewer.id);
  // Whoever was alone with the documents may stay so.
  const wasAlone = grantsBefore.length > 0 && isOnlyViewer(grantsBefore);
  const needsTeammate = isPrivate && isOnlyViewer(grants) && !wasAlone;
  return (
    <FormDialog
      title="Name this e-signature batch"
      detail={
        count === 1
          ? 'Give this send a short name so it is easy to find in Documents.'
          : `You are sending ${count} documents together. Name the batch to keep them grouped.`
      }
      saveLabel="Continue"
      canSave={name.trim() !== '' && !needsTeammate}
      onClose={onCancel}
      onSave={() =>
        onContinue({
          name: name.trim(),
          visibility,
          ...(isPrivate && { access: grantsToSave(lockedIds, grants, people) }),
        })
      }
    >
      <TextField
        label="Batch name"
        placeholder="e.g. New hire pack — Maya Okafor"
        value={name}
        onChange={(event) => onChange(event.target.value)}
      />
      <ShareAccessEditor
        noun="batch"
        visibility={visibility}
        onVisibility={setVisibility}
        people={people}
        grants={grants}
        onGrants={setGrants}
        lockedIds={lockedIds}
      />
      {needsTeammate && <Note tone="warning">Choose at least one teammate to share with.</Note>}
    </FormDialog>
  );
}
