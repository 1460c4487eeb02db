import type { SlackSubject } from '../../connections/slack/link-api';
import { isCompanyChannel } from '../chat-rules';
import type { ChatConversation } from '../chat-types';

/** What a conversation's Slack channel is linked to. A company's link outlives the archiving of its chat. */
export function slackSubjectOf(conversation: ChatConversation): SlackSubject | null {
  const { id, kind, subject_id, archived_at, is_private } = conversation;
  if (isCompanyChannel(conversation) && subject_id)
    return { subjectType: 'company', subjectId: subject_id, privateOnly: true };
  if (archived_at || kind === 'dm') return null;
  return { subjectType: 'conversation', subjectId: id, privateOnly: kind === 'record' || is_private };
}
