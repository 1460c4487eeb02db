/*
 * Holds a search form and shows the results below it. Typing and choosing change only `form`;
 * submitting copies it to `asked`, and that copy is what `useLoad` searches for. So results stay
 * with the last submitted query while the form is being edited. The panel also remembers where the
 * focus was, and gives it back when it goes away.
 */
import { useEffect, useState } from 'react';
import { IconButton, SubmitButton } from '../../kit/Button';
import { DateField } from '../../kit/fields/DateField';
import { Checkbox, FormError, fieldClass } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { takeFocus } from '../../kit/focus';
import { XIcon } from '../../kit/icons';
import { focusTrail, returnFocus } from '../../kit/pop-ups/layers';
import { useLoad } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import { markedTitle } from '../chat-rules';
import type { ChatConversation, ChatPerson, ChatSearchQuery } from '../chat-types';
import { searchChat } from '../message-api';
import { SearchResults, type SearchResultsProps } from './SearchResults';

type ChatSearchPanelProps = Pick<SearchResultsProps, 'onOpenResult'> & {
  /**
   * Read on mounting only: a later change of this prop alters neither the form nor the results.
   */
  initialQuery: string;
  conversations: ChatConversation[];
  people: ChatPerson[];
  selfId: number;
  getToken: TokenGetter;
  onClose: () => void;
};

/** Searches messages and files. The panel fills the place that it is given. */
export function ChatSearchPanel({
  initialQuery,
  conversations,
  people,
  selfId,
  getToken,
  onClose,
  onOpenResult,
}: ChatSearchPanelProps) {
  const [form, setForm] = useState<ChatSearchQuery>({ q: initialQuery });
  // Merges one field's change into the rest. The selects hand over text, so "In any conversation"
  // arrives as an empty string, `Number` makes it 0, and `|| null` turns that into no restriction;
  // "42" becomes the id 42.
  const change = (changes: Partial<ChatSearchQuery>) => setForm({ ...form, ...changes });
  // With a starting text the search runs at once. A blank one, such as two spaces, leaves this
  // null, and nothing is loaded until the form is submitted.
  const [asked, setAsked] = useState(initialQuery.trim() ? form : null);
  // The query is compared by identity, so a new object starts a new search even if its fields are
  // the same.
  const { value: results, loading, error } = useLoad(asked && (() => searchChat(asked, getToken)), [asked, getToken]);
  // Taken during the first render, before the search field is mounted and takes the focus. Read
  // any later, the trail would start at the field itself instead of at what opened the panel.
  const [openers] = useState(focusTrail);
  // The outer function does nothing on mounting; only the cleanup matters, which returns the focus
  // on unmounting.
  useEffect(() => () => returnFocus(openers), [openers]);
  return (
    <aside aria-label="Search" className="flex size-full min-h-0 min-w-0 flex-col bg-panel text-sm">
      <div className="flex h-13 shrink-0 items-center justify-between border-line border-b pr-2 pl-4">
        <h2 className="font-semibold text-base">Search</h2>
        <IconButton name="Close search" onClick={onClose}>
          <XIcon size={16} />
        </IconButton>
      </div>
      <div className="@container min-h-0 flex-1 overflow-y-auto">
        <form
          className="grid grid-cols-2 gap-x-2 gap-y-3 border-line border-b p-4"
          onSubmit={(event) => {
            // Without this the browser would submit the form itself and reload the page.
            event.preventDefault();
            // The copy makes pressing Search again with an unchanged form search anew, for example
            // after a failure. Setting `form` itself could leave `asked` the same object, and
            // nothing would happen.
            setAsked({ ...form });
          }}
        >
          <input
            ref={takeFocus}
            type="search"
            aria-label="Search messages"
            placeholder="Words, or a file name"
            className={`${fieldClass} col-span-2`}
            value={form.q}
            onChange={(event) => change({ q: event.target.value })}
          />
          <div className="col-span-2 grid @xs:grid-cols-2 grid-cols-1 gap-x-2 gap-y-3">
            <SelectField
              label="In"
              value={String(form.conversation ?? '')}
              onChange={(id) => change({ conversation: Number(id) || null })}
              options={[
                { value: '', label: 'In any conversation' },
                ...conversations.map((one) => ({ value: String(one.id), label: markedTitle(one, selfId) })),
              ]}
            />
            <SelectField
              label="From"
              value={String(form.fromUser ?? '')}
              onChange={(id) => change({ fromUser: Number(id) || null })}
              options={[
                { value: '', label: 'From anyone' },
                { value: String(selfId), label: 'From you' },
                ...people.filter(({ id }) => id !== selfId).map(({ id, name }) => ({ value: String(id), label: name })),
              ]}
            />
          </div>
          <DateField label="After" value={form.after ?? ''} onChange={(after) => change({ after })} />
          <DateField label="Before" value={form.before ?? ''} onChange={(before) => change({ before })} />
          <Checkbox label="Has files" checked={form.hasFile ?? false} onChange={(hasFile) => change({ hasFile })} />
          <SubmitButton busy={loading} className="justify-self-end">
            {loading ? 'Searching…' : 'Search'}
          </SubmitButton>
        </form>
        <div className="grid grid-cols-1 gap-3 px-2 py-3">
          <FormError>{error}</FormError>
          {results && (
            <SearchResults
              results={results}
              conversations={conversations}
              selfId={selfId}
              onOpenResult={onOpenResult}
            />
          )}
        </div>
      </div>
    </aside>
  );
}
