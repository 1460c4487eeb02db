import { useAuth } from '../../../auth/AuthProvider';
import { useLoad } from '../../../kit/use-load';
import { normalizeRole } from '../../../state/roles';
import { listMembers, memberFromApi } from '../../../team/member-list';
import { BatchNameDialog } from './BatchNameDialog';
import type { Sending } from './use-sending';

/** Shows the dialog that names a send while there is a draft. If the members can't be loaded, nobody is offered. */
export function BatchDraft({ sending: { draft, setDraft, send } }: { sending: Sending }) {
  const { user, me, getToken } = useAuth();
  const { value: members = [] } = useLoad(draft && getToken && (() => listMembers(getToken)), [getToken]);
  return (
    draft && (
      <BatchNameDialog
        count={draft.fileIds.length}
        name={draft.name}
        startsWith={draft.sharing}
        onChange={(name) => setDraft({ ...draft, name })}
        teamMembers={members.map((member) => memberFromApi(member))}
        viewer={{ id: String(me?.user.id ?? ''), name: user?.displayName?.trim() || user?.email?.split('@')[0] || '' }}
        viewerRole={normalizeRole(me?.user.role)}
        onCancel={() => setDraft(null)}
        onContinue={({ name, ...sharing }) => send({ fileIds: draft.fileIds, batchName: name, ...sharing })}
      />
    )
  );
}
