/*
 * Shows the side pane with facts about one conversation, split into an About tab and an
 * Integrations tab. The pane holds only the chosen tab; pinning, muting, hiding and managing go
 * out through the callbacks, and the new state comes back in the conversation prop. Integrations
 * turns the conversation into the subject that a Slack link is attached to.
 */
import { type ReactNode, useState } from 'react';
import { SlackLinkBox } from '../../connections/slack/SlackLinkBox';
import { LinkButton } from '../../kit/Button';
import { BellIcon, BellOffIcon, ExternalLinkIcon, EyeOffIcon, PinIcon } from '../../kit/icons';
import { addressWithinSite } from '../../lib/untrusted/site-address';
import { isCompanyChannel } from '../chat-rules';
import type { ChatConversation } from '../chat-types';
import { ChatAvatar } from '../messages/ChatAvatar';
import { RecordAnchor } from '../messages/RecordAnchor';
import { PaneTabs, SidePane } from './pane-parts';

type DetailsProps = {
  conversation: ChatConversation;
  onClose: () => void;
  onManage: () => void;
  onToggleMute: () => void;
  onTogglePin: () => void;
  /**
   * Leaving it out removes the hide button altogether. Even when it is given, About withholds the
   * button for channels.
   */
  onHide?: () => void;
};

const MEMBERS_LISTED = 5;
const ACTION =
  '-mx-2 flex h-8 items-center gap-2 rounded-md px-2 text-left text-ink-2 transition-colors hover:bg-hover hover:text-ink max-md:h-11';

/**
 * Below the lg width a scrim covers what lies behind, and a press on it closes the details. It is
 * kept out of the tab order because the pane has a close button of its own with the same label.
 */
export function ConversationDetails(props: DetailsProps) {
  const [tab, setTab] = useState<'About' | 'Integrations'>('About');
  return (
    <>
      <button
        type="button"
        aria-label="Close details"
        tabIndex={-1}
        onClick={props.onClose}
        className="absolute inset-0 z-header animate-fade bg-scrim lg:hidden"
      />
      <SidePane title="Details" closeLabel="Close details" onClose={props.onClose} className="w-80 max-w-full lg:w-72">
        <PaneTabs label="Details sections" tabs={['About', 'Integrations']} current={tab} onTab={setTab} />
        <div className="min-h-0 flex-1 space-y-5 overflow-y-auto p-4">
          {tab === 'About' ? <About {...props} /> : <Integrations conversation={props.conversation} />}
        </div>
      </SidePane>
    </>
  );
}

const Group = ({ title, aside, children }: { title: string; aside?: ReactNode; children: ReactNode }) => (
  <section className="flex flex-col">
    <div className="mb-1.5 flex items-center justify-between text-xs">
      <h3 className="font-semibold text-sm">{title}</h3>
      {aside}
    </div>
    {children}
  </section>
);

/**
 * Labels and icons name what a press will do, not the present state: a muted conversation offers
 * Unmute. Nothing is changed locally, so a label turns only when the parent passes an updated
 * conversation.
 */
function About({ conversation, onManage, onToggleMute, onTogglePin, onHide }: DetailsProps) {
  const { kind, pinned, muted, record_path, member_count } = conversation;
  // The count is compared with the rows really listed. With 12 members the list stops at 5 and the
  // link reads "View all 12"; with 3 it lists them all and reads "Manage members".
  const members = conversation.members.slice(0, MEMBERS_LISTED);
  // The path goes through addressWithinSite before it becomes a link, and any falsy outcome leaves
  // the link out. That covers other kinds of conversation and records without a path.
  const recordLink = kind === 'record' && record_path && addressWithinSite(record_path);
  return (
    <>
      <Group title="Actions">
        <button type="button" onClick={onTogglePin} className={ACTION}>
          <PinIcon size={14} className={pinned ? 'fill-current' : ''} />
          {pinned ? 'Unpin from top of list' : 'Pin to top of list'}
        </button>
        <button type="button" onClick={onToggleMute} className={ACTION}>
          {muted ? <BellIcon size={14} /> : <BellOffIcon size={14} />}
          {muted ? 'Unmute' : 'Mute notifications'}
        </button>
        {recordLink && (
          <RecordAnchor href={recordLink} className={ACTION}>
            <ExternalLinkIcon size={14} />
            Open record
          </RecordAnchor>
        )}
        {onHide && kind !== 'channel' && (
          <button type="button" onClick={onHide} className={ACTION}>
            <EyeOffIcon size={14} />
            Hide from my list
          </button>
        )}
      </Group>
      <Group
        title="Members"
        aside={
          kind !== 'dm' && (
            <LinkButton onClick={onManage}>
              {member_count > members.length ? `View all ${member_count}` : 'Manage members'}
            </LinkButton>
          )
        }
      >
        <ul>
          {members.map(({ user_id, display_name, active }) => (
            <li key={user_id} className="flex h-8 items-center gap-2">
              <ChatAvatar id={user_id} name={display_name} size={22} active={active} />
              <span className="truncate">{display_name}</span>
            </li>
          ))}
        </ul>
      </Group>
    </>
  );
}

/**
 * Direct messages and archived conversations get a sentence in place of the Slack box. The
 * archived text is tested first, so an archived direct message shows that one.
 */
function Integrations({ conversation }: { conversation: ChatConversation }) {
  const { id, kind, subject_id, is_private, archived_at } = conversation;
  const isCompany = isCompanyChannel(conversation);
  // A company's channel is linked under the company, and any other conversation under its own id.
  // Company 7 gives the subject "company" with 7, while a plain channel with id 1 gives
  // "conversation" with 1. A company channel whose subject_id is null falls back to its own id,
  // yet stays limited to private channels because privateOnly reads isCompany.
  const companyId = isCompany ? subject_id : null;
  return (
    <>
      {kind !== 'dm' && !archived_at ? (
        <Group title="Slack">
          <SlackLinkBox
            subjectType={companyId ? 'company' : 'conversation'}
            subjectId={companyId ?? id}
            privateOnly={isCompany || is_private}
          />
        </Group>
      ) : (
        <p className="text-ink-2">
          {archived_at
            ? 'Integrations are unavailable while this conversation is archived.'
            : 'No integrations apply to this conversation yet.'}
        </p>
      )}
      <p className="text-ink-3 text-xs">
        More integrations can be added here later without changing the rest of Details.
      </p>
    </>
  );
}
