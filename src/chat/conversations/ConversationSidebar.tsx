/*
 * Draws the conversation rail: a search box, the filter tabs, and the sections that railSections
 * makes from the list and the typed text. The list, its load error and the open id come in as
 * props, and what a person chooses goes back through callbacks. The only state kept here is the
 * typed text and whether a section is folded. Typing narrows the rail at once, while Enter hands
 * the same text to onSearch. A load error stands above the sections and does not replace a list
 * that is already there.
 */
import { type ReactNode, useState } from 'react';
import { IconButton } from '../../kit/Button';
import { fieldClass } from '../../kit/fields/Field';
import { ChevronDownIcon, Edit3Icon, PlusIcon, SearchIcon } from '../../kit/icons';
import { totalUnread } from '../badge-api';
import type { ChatConversation } from '../chat-types';
import { ConversationRow, type RowInputs, UnreadCount } from './ConversationRow';
import { PaneTabs, Placeholders, ReloadFailure } from './pane-parts';
import { railSections } from './rail';

type SidebarProps = RowInputs & {
  conversations?: ChatConversation[];
  loadError: string;
  openId: number | null;
  canCreate?: boolean;
  onReload: () => void;
  onNewChannel: () => void;
  onNewMessage: () => void;
  onSaved: () => void;
  onHidden: () => void;
  onSearch: (text: string) => void;
};

export function ConversationSidebar(props: SidebarProps) {
  const { conversations, loadError, openId, selfId, unsentIds, canCreate = true, onOpen, onTogglePin } = props;
  const [filter, setFilter] = useState('');
  // Undefined until the list has arrived. That differs from an empty list: undefined shows the
  // placeholders, while an empty list shows the sections with their own empty texts.
  const sections = conversations && railSections(conversations, filter, selfId);
  // Spaces alone do not count as a filter here, so an empty section then says "No channels yet"
  // and not "No channel matches".
  const isFiltering = filter.trim() !== '';
  // Spread into all the sections alike. ConversationSection takes openId out to compare it with
  // each item and passes the rest on to the rows.
  const rows = { openId, selfId, unsentIds, onOpen, onTogglePin };
  return (
    <>
      <div className="flex h-13 shrink-0 items-center gap-1.5 pr-2 pl-3">
        <form
          className="relative min-w-0 flex-1"
          onSubmit={(event) => {
            // Without this the browser would submit the form itself and load the page again, which
            // loses the chat state.
            event.preventDefault();
            // The text goes out as typed, neither trimmed nor checked for being empty.
            props.onSearch(filter);
          }}
        >
          <span className="pointer-events-none absolute inset-y-0 left-2.5 flex items-center text-ink-3">
            <SearchIcon size={14} />
          </span>
          <input
            aria-label="Jump to or search"
            title="Type to find a conversation. Press Enter to search messages."
            placeholder="Find or search…"
            enterKeyHint="search"
            value={filter}
            onChange={({ target }) => setFilter(target.value)}
            className={`${fieldClass} pl-8`}
          />
        </form>
        <IconButton name="New message" onClick={props.onNewMessage}>
          <Edit3Icon size={16} />
        </IconButton>
      </div>
      <PaneTabs
        label="Conversation filters"
        tabs={['All', 'Saved', 'Hidden']}
        current="All"
        onTab={(tab) => {
          // Choosing All does nothing, because the current tab is fixed to All: Saved and Hidden
          // only call their callbacks and never become the current tab here.
          if (tab === 'Saved') props.onSaved();
          if (tab === 'Hidden') props.onHidden();
        }}
      />
      {loadError && <ReloadFailure why={loadError} onRetry={props.onReload} />}
      <div className="min-h-0 flex-1 space-y-3 overflow-y-auto p-2 max-md:low:flex-none">
        {!sections && !loadError && <Placeholders count={4} className="h-7" />}
        {sections && (
          <>
            <ConversationSection label="Pinned" items={sections.pinned} hideWhenEmpty {...rows} />
            <ConversationSection
              label="Channels"
              items={sections.channels}
              empty={isFiltering ? 'No channel matches' : 'No channels yet'}
              action={canCreate && <AddButton name="New channel" onClick={props.onNewChannel} />}
              {...rows}
            />
            <ConversationSection
              label="Direct messages"
              items={sections.direct}
              empty={isFiltering ? 'Nobody matches' : 'No direct messages yet'}
              action={<AddButton name="New direct message" onClick={props.onNewMessage} />}
              {...rows}
            />
          </>
        )}
      </div>
    </>
  );
}

const AddButton = (props: { name: string; onClick: () => void }) => (
  <IconButton className="size-7" {...props}>
    <PlusIcon size={14} />
  </IconButton>
);

type SectionProps = RowInputs & {
  label: string;
  items: ChatConversation[];
  openId: number | null;
  action?: ReactNode;
  empty?: string;
  hideWhenEmpty?: boolean;
};

/**
 * One foldable section of the rail. What is left in `row` are the RowInputs, which go to each
 * ConversationRow unchanged.
 */
function ConversationSection({ label, items, openId, action, empty, hideWhenEmpty, ...row }: SectionProps) {
  const [collapsed, setCollapsed] = useState(false);
  // This has to come after useState, because hooks must run on every render. The fold state also
  // outlives a time in which the section is empty and draws nothing.
  if (hideWhenEmpty && items.length === 0) return null;
  // Shown in the heading only while the section is folded, when its rows are out of sight, and
  // only above zero.
  const total = totalUnread(items);
  return (
    <section>
      <div className="flex items-center">
        <button
          type="button"
          aria-expanded={!collapsed}
          onClick={() => setCollapsed(!collapsed)}
          className="caps flex h-7 min-w-0 flex-1 items-center gap-1.5 rounded-md px-2 text-ink-3 hover:text-ink"
        >
          <span className={`transition-transform ${collapsed ? '-rotate-90' : ''}`}>
            <ChevronDownIcon size={12} />
          </span>
          {label}
          {collapsed && total > 0 && <UnreadCount text={String(total)} label={`${total} unread`} />}
        </button>
        {action}
      </div>
      {!collapsed && items.length === 0 && <p className="px-2 py-1.5 text-ink-3 text-xs">{empty}</p>}
      {!collapsed && items.length > 0 && (
        <ul className="space-y-px">
          {items.map((item) => (
            <ConversationRow key={item.id} item={item} open={item.id === openId} {...row} />
          ))}
        </ul>
      )}
    </section>
  );
}
