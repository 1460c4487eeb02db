/*
 * Shows what a chat search found, files first and then messages, or one line of advice when both
 * lists are empty. Each row names its author and conversation, and pressing it reports the message
 * to open. File rows lead to the message that carries the file.
 */
import { FileTextIcon } from '../../kit/icons';
import { fileSizeLabel } from '../../lib/formats/file-sizes';
import { joinParts } from '../../lib/formats/names';
import { conversationTitle, snippetParts } from '../chat-rules';
import type { ChatConversation, ChatSearchResults } from '../chat-types';
import { placeLabel, ResultButton } from './ResultButton';

export type SearchResultsProps = {
  results: ChatSearchResults;
  conversations: ChatConversation[];
  selfId: number;
  /**
   * `parentId` is null when the result has no parent message.
   */
  onOpenResult: (conversationId: number, messageId: number, parentId: number | null) => void;
};

/**
 * Uses the reader's own time zone but always the US format, as in "Jan 5, 3:07 PM". The year is
 * not shown.
 */
const timeOf = (time: string) =>
  new Date(time).toLocaleString('en-US', { month: 'short', day: 'numeric', hour: 'numeric', minute: '2-digit' });

export function SearchResults({
  results: { files, messages },
  conversations,
  selfId,
  onOpenResult,
}: SearchResultsProps) {
  if (files.length + messages.length === 0) {
    return (
      <p role="status" className="px-2 text-ink-2">
        Nothing found. Try fewer words or other filters.
      </p>
    );
  }
  // Prefers the title from the loaded conversations, which for a direct message can say more than
  // "Direct message". A conversation missing from that list is named from the result's own fields,
  // as in "#source".
  function whereOf(result: (typeof files | typeof messages)[number]) {
    const known = conversations.find(({ id }) => id === result.conversation_id);
    return known ? conversationTitle(known, selfId) : placeLabel(result);
  }
  // A file's own id serves only as the row's key. The click passes `message_id`, because the
  // caller opens messages, and an absent parent is turned into null.
  return (
    <>
      {files.length > 0 && (
        <section>
          <h3 className="caps px-2 py-1 text-ink-3">Files</h3>
          <ul>
            {files.map((file) => (
              <ResultButton
                key={file.id}
                onClick={() => onOpenResult(file.conversation_id, file.message_id, file.parent_id ?? null)}
              >
                <span className="flex items-center gap-1.5 font-medium">
                  <FileTextIcon size={14} className="shrink-0 text-ink-3" />
                  {file.filename}
                </span>
                <span className="text-ink-3 text-xs">
                  {joinParts([fileSizeLabel(file.size), file.author_name, whereOf(file)])}
                </span>
              </ResultButton>
            ))}
          </ul>
        </section>
      )}
      {messages.length > 0 && (
        <section>
          <h3 className="caps px-2 py-1 text-ink-3">Messages ({messages.length})</h3>
          <ul>
            {messages.map((message) => (
              <ResultButton
                key={message.id}
                onClick={() => onOpenResult(message.conversation_id, message.id, message.parent_id ?? null)}
              >
                <span className="text-ink-3 text-xs">
                  {joinParts([message.author_name, whereOf(message), timeOf(message.created_at)])}
                </span>
                <SearchSnippet snippet={message.snippet} />
              </ResultButton>
            ))}
          </ul>
        </section>
      )}
    </>
  );
}

/**
 * Marks the matched parts of a snippet. The parts are rendered as text, so tags typed in a message
 * appear as typed. The index can serve as the key because the parts come from one string and hold
 * no state. Being a `const`, this is ready only once the module has loaded, which is before
 * `SearchResults` renders.
 */
const SearchSnippet = ({ snippet }: { snippet: string }) => (
  <span>
    {snippetParts(snippet).map(({ text, match }, at) =>
      match ? (
        <mark key={at} className="rounded-xs bg-warning-soft font-semibold text-ink">
          {text}
        </mark>
      ) : (
        text
      ),
    )}
  </span>
);
