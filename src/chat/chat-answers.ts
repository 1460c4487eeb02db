// The server may leave out empty names, texts and lists. These functions complete what its answers and events bring.
import { type Sparse, withDefaults } from '../lib/sparse';
import type { ChatAttachment, ChatConversation, ChatMember, ChatMessage, ChatReaction } from './chat-types';

type MemberAnswer = Sparse<ChatMember, 'display_name' | 'email'>;
export type ConversationAnswer = Sparse<Omit<ChatConversation, 'members'>, 'member_count'> & {
  members?: MemberAnswer[] | null;
};
export type AttachmentAnswer = Sparse<ChatAttachment, 'filename' | 'content_type' | 'size'>;
export type MessageAnswer = Sparse<Omit<ChatMessage, 'reactions' | 'attachments'>, 'author_name' | 'body'> & {
  reactions?: Sparse<ChatReaction, 'user_ids'>[] | null;
  attachments?: AttachmentAnswer[] | null;
};

const SOMEONE = 'Someone';

export const conversationOf = (answer: ConversationAnswer): ChatConversation => ({
  ...withDefaults(answer, { member_count: answer.members?.length ?? 0 }),
  members: (answer.members ?? []).map((member) =>
    withDefaults(member, { display_name: member.email ?? SOMEONE, email: '' }),
  ),
});

export const attachmentOf = (answer: AttachmentAnswer): ChatAttachment =>
  withDefaults(answer, { filename: '', content_type: '', size: 0 });

export const messageOf = (answer: MessageAnswer): ChatMessage => ({
  ...withDefaults(answer, { author_name: answer.author_user_id ? SOMEONE : 'Plovrin', body: '' }),
  reactions: answer.reactions?.map((reaction) => withDefaults(reaction, { user_ids: [] })),
  attachments: answer.attachments?.map(attachmentOf),
});

export const messagesOf = (answers: MessageAnswer[]) => answers.map(messageOf);
