import { Hono } from 'hono';
import type { SlackChannel, SlackLink, SlackMembership } from '../../../src/connections/slack/link-api.ts';
import type { SlackPerson } from '../../../src/connections/slack/slack-api.ts';
import { announce, chatOf, findConversation, isModerator, isOutsider } from '../../chat/access.ts';
import { connectionsOf } from '../../data/connections.ts';
import { kept } from '../../data/kept.ts';
import type { Organization, Person } from '../../data/people.ts';
import { askedRole } from '../../data/rights.ts';
import { teamOf } from '../../demo-data/team.ts';
import { type Env, read, refuse } from '../../routing/answers.ts';
import { type Call, isOpenTo } from '../../routing/records.ts';
import { recordOf } from '../chat/record-chats.ts';

/** `guests` are in Slack only. */
type Channel = SlackChannel & { people: Set<Person>; guests: SlackPerson[] };
type Link = { channel: Channel; isForced: boolean };

const slackOf = kept((organization: Organization) => {
  const { founder, admin, finance, business } = teamOf(organization);
  const team = [founder, admin, finance, business];
  const printer = { slack_user_id: 'U900', name: 'Remy Sato', email: 'remy@printworks.example' };
  const channels: Channel[] = [
    { id: 'C1', name: 'general', is_private: false, people: new Set(team), guests: [] },
    { id: 'C2', name: 'studio-team', is_private: true, people: new Set(team), guests: [] },
    { id: 'C3', name: 'new-business', is_private: true, people: new Set([founder, business]), guests: [] },
    { id: 'C4', name: 'print-partners', is_private: true, people: new Set(team), guests: [printer] },
  ];
  return { channels, links: new Map<string, Link>() };
});

function slackFor(c: Call) {
  if (!connectionsOf(c.var.organization).slack.connected) refuse(409, 'Slack is not connected.');
  if (c.req.method !== 'GET' && !isModerator(c)) refuse(403, 'Only an administrator can manage Slack.');
  return slackOf(c.var.organization);
}

/** The record or conversation in the path: its name, its people and its link. */
function findSubject(c: Call) {
  const type = c.req.param('type');
  const id = Number(c.req.param('id'));
  const key = `${type} ${id}`;
  const link = slackFor(c).links.get(key);
  const team = [...c.var.organization.members.keys()].filter((person) => !isOutsider(c, person));
  if (type === 'conversation') {
    const conversation = findConversation(c, id);
    const people = team.filter((person) => conversation.seats.has(person));
    return { key, link, name: conversation.name, people, conversation };
  }
  const record = recordOf(c, type, id);
  if (!record || !isOpenTo(record, c.var.person))
    return refuse(404, 'This record does not exist any more, or is not shared with you.');
  const conversation = chatOf(c.var.organization).conversations.find(
    (one) => one.subject_type === type && one.subject_id === id,
  );
  return { key, link, name: record.name, people: team.filter((person) => isOpenTo(record, person)), conversation };
}
type Subject = ReturnType<typeof findSubject>;

const findChannel = (c: Call, id: string) =>
  slackFor(c).channels.find((one) => one.id === id) ?? refuse(404, 'This Slack channel does not exist any more.');

function createChannel(c: Call, { name, people }: Subject) {
  const { channels } = slackFor(c);
  const slug =
    name
      ?.toLowerCase()
      .match(/[\p{L}\p{N}]+/gu)
      ?.join('-') ?? 'plovrin';
  const channel: Channel = {
    id: `C${channels.length + 1}`,
    name: slug,
    is_private: true,
    people: new Set(people),
    guests: [],
  };
  channels.push(channel);
  return channel;
}

const membershipOf = ({ people, link }: Subject, channel?: Channel): SlackMembership => ({
  channel_id: channel?.id ?? null,
  slack_only: link?.isForced && link.channel === channel ? [] : (channel?.guests ?? []),
  plovrin_only: people
    .filter((person) => channel && !channel.people.has(person))
    .map(({ id, name, email }) => ({ user_id: id, name, email })),
});

function demandMatch(subject: Subject, channel: Channel) {
  const { slack_only, plovrin_only } = membershipOf(subject, channel);
  if (slack_only.length + plovrin_only.length > 0)
    refuse(409, 'The members of this Slack channel differ.', 'slack_membership_mismatch');
}

const demandLink = ({ link }: Subject) => link ?? refuse(404, 'No Slack channel is linked.');

const showLink = ({ channel: { id, name } }: Link): SlackLink => ({
  channel_id: id,
  channel_name: name,
  url: `https://slack.example/archives/${id}`,
  status: 'active',
});

function setLink(c: Call, { key, conversation }: Subject, link: Link | null) {
  const { links } = slackFor(c);
  if (link) links.set(key, link);
  else links.delete(key);
  if (conversation) {
    conversation.slack_linked = link !== null;
    announce(c, conversation, 'conversation.updated');
  }
  return link ? c.json(showLink(link)) : c.body(null, 204);
}

function inviteGuests(c: Call, channel: Channel, roleId?: number) {
  const role = askedRole(c.var.organization, roleId).name;
  for (const { email, name } of channel.guests.splice(0)) {
    const person = c.var.people.add(email ?? '', name, true);
    c.var.organization.members.set(person, role);
    channel.people.add(person);
  }
}

const PATH = '/integrations/slack/links/:type/:id{\\d+}';

export const slackLinks = new Hono<Env>()
  .get('/integrations/slack/channels', (c) => {
    const offered = slackFor(c).channels.filter(
      ({ is_private }) => is_private || c.req.query('private_only') !== 'true',
    );
    return c.json(offered.map(({ id, name, is_private }) => ({ id, name, is_private })));
  })
  .get(PATH, (c) => c.json(showLink(demandLink(findSubject(c)))))
  .put(PATH, async (c) => {
    const { channel_id } = await read(c, {}, { channel_id: 'string' });
    const subject = findSubject(c);
    const channel = channel_id ? findChannel(c, channel_id) : createChannel(c, subject);
    demandMatch(subject, channel);
    return setLink(c, subject, { channel, isForced: false });
  })
  .delete(PATH, (c) => setLink(c, findSubject(c), null))
  .post(`${PATH}/skip`, (c) => {
    findSubject(c);
    return c.body(null, 204);
  })
  .post(`${PATH}/sync`, (c) => {
    const subject = findSubject(c);
    const link = demandLink(subject);
    demandMatch(subject, link.channel);
    return c.json(showLink(link));
  })
  .get(`${PATH}/membership`, (c) => {
    const subject = findSubject(c);
    const channelId = c.req.query('channel_id');
    return c.json(membershipOf(subject, channelId ? findChannel(c, channelId) : subject.link?.channel));
  })
  .post(`${PATH}/membership`, async (c) => {
    const { action, channel_id, role_id } = await read(
      c,
      { action: 'string', channel_id: 'string' },
      { role_id: 'number' },
    );
    const subject = findSubject(c);
    const channel = findChannel(c, channel_id);
    if (action === 'invite_to_plovrin') inviteGuests(c, channel, role_id);
    if (action === 'invite_to_slack') for (const person of subject.people) channel.people.add(person);
    return setLink(c, subject, { channel, isForced: action === 'force_link' });
  });
