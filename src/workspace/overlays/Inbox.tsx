import { InboxDrawer } from '../../intake/suggestions/InboxDrawer';
import { closeInbox, processInboxItem } from '../actions/inbox';
import { useHandle, useWorkspace } from '../workspace';

export function Inbox() {
  const w = useHandle();
  const items = useWorkspace(({ data }) => data.inbox);
  return <InboxDrawer open items={items} onClose={() => closeInbox(w)} onProcess={(id) => processInboxItem(w, id)} />;
}
