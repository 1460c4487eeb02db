import type { RecordChatSyncAnswer, RecordChatSyncPreview } from '../../chat/chat-types';
import { describeApiError } from '../../lib/requests/api-error';
import { liveNumber } from '../../state/ids';
import { showNotice } from '../notice';
import { personMay } from '../person';
import type { Workspace } from '../state';

/** Shows the question once no other is open: a change of many records asks about each chat in turn. */
function askInTurn(w: Workspace, preview: RecordChatSyncPreview, recordName?: string) {
  return new Promise<RecordChatSyncAnswer | null>((receive) => {
    const showIfFree = () => {
      if (w.getState().recordChatRequest) return;
      stop();
      w.setState({ recordChatRequest: { kind: 'sync', preview, recordName, receive } });
    };
    const stop = w.subscribe(showIfFree);
    showIfFree();
  });
}

const SPLIT = "The record's chat was split off: its earlier messages stay in Chat, and the record starts a new thread.";

/** Call after a live record's access was saved: lets the person settle who stays in the record's chat. */
export async function settleRecordChat(
  w: Workspace,
  type: 'company' | 'work' | 'bill',
  id: string,
  recordName?: string,
) {
  const { server } = w.getState();
  if (!server || !personMay({ server }, 'use_chat')) return;
  try {
    const { afterSharingChange } = await import('../../chat/record-chats');
    const wasSplit = await afterSharingChange(type, liveNumber(id), server.getToken, {
      ask: (preview) => askInTurn(w, preview, recordName),
      onFailed: (failure) => showNotice(w, `The record's chat was not updated: ${describeApiError(failure)}`, 'error'),
    });
    if (wasSplit) showNotice(w, SPLIT);
  } catch {
    const chat = `The chat of ${recordName || 'the record'}`;
    showNotice(w, `${chat} could not be checked. The people in it, if it has one, can still read it.`, 'error');
  }
}
