import { writeStored } from '../lib/device/stored';
import type { TokenGetter } from '../lib/requests/api';
import { previewRecordSync, syncRecordChat } from './chat-api';
import { RECORD_TYPES } from './chat-rules';
import type { RecordChatSyncAnswer, RecordChatSyncPreview } from './chat-types';

/** A question about a record's chat, and the receiver of its answer. */
export type RecordChatRequest =
  | {
      kind: 'sync';
      preview: RecordChatSyncPreview;
      recordName?: string;
      receive: (answer: RecordChatSyncAnswer | null) => void;
    }
  | { kind: 'start'; receive: (memberIds: number[] | null) => void };

type RecordChatSyncPrompt = {
  /** Resolves to null when the person leaves the chat as it is. */
  ask: (preview: RecordChatSyncPreview) => Promise<RecordChatSyncAnswer | null>;
  /** Called when the person's answer could not be applied. */
  onFailed: (failure: unknown) => void;
};

/**
 * Asks whether a record's chat should follow the record's new sharing, and applies the answer. Resolves to whether the
 * chat was split off from the record. Rejects only when it can't be read who is in the chat.
 */
export async function afterSharingChange(
  type: string,
  id: number,
  getToken: TokenGetter,
  prompt: RecordChatSyncPrompt,
) {
  if (!RECORD_TYPES.includes(type)) return false;
  const preview = await previewRecordSync(type, id, getToken);
  if (!preview.conversation_id || preview.to_add.length + preview.to_remove.length === 0) return false;
  const answer = await prompt.ask(preview);
  if (!answer) return false;
  try {
    return (await syncRecordChat(type, id, answer, getToken)).split;
  } catch (failure) {
    prompt.onFailed(failure);
    return false;
  }
}

export const setNeverAskToStart = () => void writeStored('plovrin.recordChat.neverAsk', '1');
