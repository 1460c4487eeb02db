/*
 * Writes the demo's chat history: channels, conversations about a company and a project, and
 * direct messages. Local helpers bind the chat and turn role names into people, so that each
 * conversation is opened and then filled from its oldest message to its newest. Companies,
 * invoices and works are read from the business, which has to be filled beforehand. Read positions
 * are set last, because they point at messages that must exist by then.
 */
import {
  addConversation,
  addMessage,
  type Chat,
  type Conversation,
  type Message,
  mainMessages,
} from '../../chat/store.ts';
import type { Business } from '../../data/business.ts';
import { makePdf } from '../../files/make-pdf.ts';
import { moment } from '../days.ts';
import type { Colleague, Team } from '../team.ts';

/** The lines of the daily check-in. Each names a project and one step in it. */
const STEPS = [
  'First sketches are on the wall, feedback welcome.',
  'Call with the client at eleven, notes to follow.',
  'Working in their comments from yesterday.',
  'Waiting for their texts, nothing else is in the way.',
  'Proofs go out this afternoon.',
  'They chose the second direction.',
  'Tidying the files for the handover.',
];
/**
 * The check-in starts this many days ago and stops at day 2, which makes 44 days with three
 * messages each, 132 in all.
 */
const CHECK_IN_DAYS = 45;

/** Adds the demo business's conversations. The founder has two unread direct messages. */
export function addChannels(chat: Chat, business: Business, team: Team) {
  // The vendor is not among the default members and has to be named to get a seat.
  const open = (
    given: Parameters<typeof addConversation>[1],
    who: Colleague[] = ['founder', 'admin', 'finance', 'business'],
  ) =>
    addConversation(
      chat,
      given,
      who.map((name) => team[name]),
    );
  // Passing null for who leaves the message without an author, as the system messages need. The
  // result is returned because replies and the read position use its id.
  const say = (
    where: Conversation,
    daysAgo: number,
    who: Colleague | null,
    body: string,
    more: Partial<Message> = {},
  ) => addMessage(chat, where, who && team[who], { body, created_at: moment(-daysAgo), ...more });
  const reacted = (emoji: string, ...who: Colleague[]) => ({
    reactions: [{ emoji, user_ids: who.map((name) => team[name].id) }],
  });
  // Splits a file in two: the chat keeps the bytes together with the conversation, while the
  // message gets just the id, name, type and size. The shared id links them.
  function attached(conversation: Conversation, filename: string, lines: string[]) {
    const bytes = makePdf(lines);
    const file = { id: chat.nextId(), filename, content_type: 'application/pdf', size: bytes.length };
    chat.attachments.push({ ...file, conversation, content: { bytes } });
    return { attachments: [file] };
  }

  const checkIn = open({ kind: 'channel', name: 'check-in', topic: 'One line each morning: what you are on' });
  // Projects that aren't public stay out of a channel that the whole staff reads. At least one
  // public project is needed, as the lines below take a name from this list.
  const works = business.works.filter(({ visibility }) => visibility === 'public');
  for (let day = CHECK_IN_DAYS; day > 1; day--) {
    for (const [turn, who] of (['business', 'admin', 'founder'] as const).entries()) {
      // Gives each message its own number, so the projects take turns: day 45 has 135, 136 and
      // 137, day 44 has 132 to 134. The step index moves by two per person, so on day 45 it is 3,
      // 5 and 0, and no two people write the same step on one day. Dividing turn by 200 puts the
      // messages 7.2 minutes apart.
      const line = day * 3 + turn;
      say(
        checkIn,
        day - turn / 200,
        who,
        `${works[line % works.length]?.name}: ${STEPS[(day + turn * 2) % STEPS.length]}`,
      );
    }
  }

  const general = open({ kind: 'channel', name: 'general', topic: 'News for the whole studio' });
  const pinned = { pinned: true, pinned_by: team.founder.name };
  say(general, 9, 'founder', 'Hours go in by Friday noon, so that invoices can leave on Monday.', pinned);
  say(
    general,
    6,
    'admin',
    'Three things for this month:\n- Festival posters to print\n- Hotel signs measured on site\n- Booking site ready for testing',
  );
  say(
    general,
    3,
    'business',
    'Osterby Books loved the posters. They want window displays too.',
    reacted('🎉', 'founder', 'admin', 'finance'),
  );
  const lunch = say(general, 1.1, 'finance', 'Studio lunch next week: Tuesday or Thursday?');
  say(general, 1.09, 'business', 'Thursday. I am at the hotels on Tuesday.', { parent_id: lunch.id });
  say(general, 1.08, 'founder', 'Thursday it is. I will book a table.', {
    parent_id: lunch.id,
    ...reacted('👍', 'finance'),
  });
  say(general, 0.1, 'admin', 'The large printer works again.', reacted('🙏', 'business'));

  const billing = open({ kind: 'channel', name: 'billing', topic: 'Who owes what', is_private: true }, [
    'founder',
    'finance',
  ]);
  say(
    billing,
    4,
    'finance',
    'Here is my list for closing the month.',
    attached(billing, 'month-end.pdf', ['Closing the month', 'Send reminders', 'Pay approved bills']),
  );
  say(
    billing,
    3.9,
    'founder',
    'Thanks. Call the late ones before a second reminder goes out.',
    reacted('✅', 'finance'),
  );

  // Takes whichever company was added first, so the order of the company rows decides whose
  // conversation this is. Without a paid invoice for that company the conversation is left out.
  const [client] = business.companies;
  const invoice = business.invoices.find(({ company_id, status }) => company_id === client?.id && status === 'paid');
  if (client && invoice) {
    const channel = open({ kind: 'record', name: client.name, subject_type: 'company', subject_id: client.id });
    // The card ties the thread to the invoice, and the news of the payment is a reply to it
    // through parent_id.
    const card = say(channel, 12, null, `Invoice ${invoice.number}\n${client.name}`, {
      system_kind: 'record_card',
      thread_record_type: 'invoice',
      thread_record_id: invoice.id,
    });
    say(channel, 5, null, 'The invoice was paid in full.', { system_kind: 'activity', parent_id: card.id });
    say(
      channel,
      2,
      'business',
      'My notes from the walk through the first hotel.',
      attached(channel, 'site-visit.pdf', ['Site visit', 'Lobby: two hanging signs', 'Lifts: one directory a floor']),
    );
  }

  // The project is found by its exact name. If it is renamed in the works, this conversation
  // silently disappears.
  const project = business.works.find(({ name }) => name === 'Wayfinding for three hotels');
  if (project) {
    const talk = open({ kind: 'record', name: project.name, subject_type: 'work', subject_id: project.id });
    say(talk, 7.1, 'business', 'The hotels would like to see the sign family before we draw the floor plans.');
    say(talk, 7, 'founder', 'Good. I will bring the material samples along.');
  }

  const photographer = open({ kind: 'dm' }, ['founder', 'vendor']);
  say(photographer, 6.2, 'founder', 'Could you shoot the hotel lobbies once the signs are up?');
  say(photographer, 6, 'vendor', 'Gladly. Early mornings have the best light.');

  const direct = open({ kind: 'dm' }, ['founder', 'business']);
  // Kept as the founder's read position: the two replies after it are the unread ones.
  const lastRead = say(direct, 1.4, 'founder', 'How did the call with the dental group go?');
  say(direct, 1.21, 'business', 'Well. They are happy with the booking pages.');
  say(direct, 1.2, 'business', 'Do you have ten minutes tomorrow to look at the schedule?');

  // Goes through the whole chat, so conversations that were there before are marked as read too. A
  // seat gets the id of the last main message, or null in a conversation that has none.
  for (const conversation of chat.conversations) {
    for (const [person, seat] of conversation.seats) {
      const isBehind = conversation === direct && person === team.founder;
      seat.lastRead = (isBehind ? lastRead : mainMessages(conversation).at(-1))?.id ?? null;
    }
  }
}
