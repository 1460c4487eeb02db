/*
 * Looks up the chat channel of a company and offers one button, whose label and effect depend on
 * what the lookup found. Pressing it passes the lookup to `enterChannel`, which yields a
 * conversation, and the id of that conversation goes to `openChat`. Nothing is drawn until there
 * is both a token and an answer.
 */
import { useAuth } from '../../auth/AuthProvider';
import { getRecordChat, joinChannel, startRecordChat } from '../../chat/chat-api';
import { openChat } from '../../chat/chat-events';
import type { RecordChatLookup } from '../../chat/chat-types';
import { SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { HashIcon } from '../../kit/icons';
import { useLoad } from '../../kit/use-load';
import { useOnChange } from '../../kit/use-on-change';
import { useIsMounted, useSaving } from '../../kit/use-saving';
import { answerTogether } from '../../lib/requests/answer-together';
import type { TokenGetter } from '../../lib/requests/api';

/**
 * Takes the least step that yields a conversation: the one already in the lookup, else joining the
 * existing channel by its id, else starting a new one. A channel marked as existing but without an
 * id also falls through to starting.
 */
async function enterChannel(
  { conversation, exists, conversation_id }: RecordChatLookup,
  companyId: number,
  getToken: TokenGetter,
) {
  if (conversation) return conversation;
  return exists && conversation_id
    ? joinChannel(conversation_id, getToken)
    : startRecordChat('company', companyId, [], getToken);
}

/** Opens, joins or starts a company's chat channel. When `revision` changes, the channel is looked up again. */
export function CompanyChannelBox({ companyId, revision }: { companyId: number; revision?: unknown }) {
  const { getToken } = useAuth();
  const { value: lookup, reload } = useLoad(
    getToken && (() => answerTogether(getRecordChat('company', companyId, getToken))),
    [companyId, getToken],
  );
  // The revision isn't among the inputs of the load itself, so a change in it has to ask for the
  // reload.
  useOnChange(revision, reload);
  const { busy, error, save } = useSaving();
  const isMounted = useIsMounted();
  if (!lookup || !getToken) return null;

  const open = async () => {
    const { id } = await enterChannel(lookup, companyId, getToken);
    // Joining or starting takes a request. If the person has left the page meanwhile, the chat
    // doesn't open over whatever they went to.
    if (isMounted.current) openChat(id);
  };
  const unjoined = lookup.exists ? 'Join channel' : 'Start channel';
  return (
    <section aria-label="Channel" className="grid grid-cols-1 gap-2 rounded-md bg-sunken p-3 text-xs">
      <div className="flex items-start gap-2">
        <HashIcon size={14} className="mt-0.5 shrink-0 text-ink-3" />
        <p className="flex-1 text-ink-2">
          <span className="font-medium text-ink">Channel</span> · Everything about this client or vendor; each bill,
          invoice and document is a thread.
        </p>
        <SecondaryButton size="sm" className="tap" busy={busy} onClick={() => save(open)}>
          {lookup.conversation ? 'Open channel' : unjoined}
        </SecondaryButton>
      </div>
      <FormError>{error}</FormError>
    </section>
  );
}
