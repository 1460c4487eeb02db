import { useState } from 'react';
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
  startsAs: Visibility;
  teamMembers: TeamMember[];
  viewer: Viewer;
  viewerRole: Role;
  onCancel: () => void;
  /** Only a private batch has `access`. */
  onContinue: (batch: { name: string; visibility: Visibility; access?: AccessGrant[] }) => void;
};

/** Asks for the name of a send for e-signature, and who may see it. */
export function BatchNameDialog(props: BatchNameDialogProps) {
  const { count, name, onChange, startsAs, teamMembers, viewer, viewerRole, onCancel, onContinue } = props;
  const [visibility, setVisibility] = useState(startsAs);
  const [grants, setGrants] = useState<AccessGrant[]>([]);
  const people = sharePeopleFor(teamMembers, viewer, viewerRole);
  const lockedIds = viewer.id ? [viewer.id] : [];
  const isPrivate = visibility === 'private';
  const isAlone = isPrivate && grants.every(({ userId }) => userId === viewer.id);
  return (
    <FormDialog
      title="Name this e-signature batch"
      detail={
        count === 1
          ? 'Give this send a short name so it is easy to find in Documents.'
          : `You are sending ${count} documents together. Name the batch to keep them grouped.`
      }
      saveLabel="Continue"
      canSave={name.trim() !== '' && !isAlone}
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
      {isAlone && <Note tone="warning">Choose at least one teammate to share with.</Note>}
    </FormDialog>
  );
}
