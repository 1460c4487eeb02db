import { Hono } from 'hono';
import type { SlackPerson, SlackPersonLink, SlackStatus } from '../../../src/connections/slack/slack-api.ts';
import { connectionsOf } from '../../data/connections.ts';
import { kept } from '../../data/kept.ts';
import type { Organization, Person } from '../../data/people.ts';
import { demand, may } from '../../data/rights.ts';
import { type Env, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { visit } from '../../visits.ts';

const GUEST = { slack_user_id: 'U900', name: 'Remy Sato', email: 'remy@printworks.example' };

const linkedByHand = kept((_: Organization) => new Map<Person, SlackPerson>());
const staffOf = ({ members }: Organization) => [...members.keys()].filter((person) => members.get(person) !== 'Vendor');

/** Administrators are in Slack under their own address. The others use a private one, and have to be matched. */
function twinOf({ members }: Organization, person: Person): SlackPerson {
  const { id, name, email } = person;
  const privateEmail = `${name.toLowerCase().replaceAll(' ', '.')}@home.example`;
  return { slack_user_id: `U${id}`, name, email: members.get(person) === 'Administrator' ? email : privateEmail };
}
const slackPeopleOf = (organization: Organization) => [
  ...staffOf(organization).map((person) => twinOf(organization, person)),
  GUEST,
];

function linkOf(organization: Organization, person: Person): SlackPersonLink {
  const twin = twinOf(organization, person);
  const chosen = linkedByHand(organization).get(person);
  const slack = chosen ?? (twin.email === person.email ? twin : null);
  const suggestion = slack ? null : { ...twin, reason: 'Same name' };
  return { user_id: person.id, name: person.name, email: person.email, slack, by_hand: Boolean(chosen), suggestion };
}

function statusOf(c: Call): SlackStatus {
  const { organization } = c.var;
  const { connected, auto_create_channels } = connectionsOf(organization).slack;
  const staff = staffOf(organization);
  const people = connected ? staff.map((person) => linkOf(organization, person)) : [];
  return {
    configured: true,
    connected,
    workspace: connected ? organization.name : '',
    can_manage: may(c, 'manage_settings'),
    agent: connected ? 'ready' : undefined,
    auto_create_channels,
    people,
    not_in_slack: people.filter(({ slack }) => !slack).map(({ name }) => name),
    in_workspace: connected ? slackPeopleOf(organization).length : 0,
    matched: people.filter(({ slack }) => slack).length,
    total: staff.length,
  };
}

function managed(c: Call) {
  demand(c, 'manage_settings', 'manage Slack');
  return connectionsOf(c.var.organization).slack;
}

function findMember(c: Call) {
  managed(c);
  const member = staffOf(c.var.organization).find(({ id }) => id === Number(c.req.param('id')));
  return member ?? refuse(404, 'This person is not a member any more.');
}

export const slack = new Hono<Env>()
  .basePath('/integrations/slack')
  .get('/', (c) => c.json(statusOf(c)))
  .post('/connect', (c) => {
    const connection = managed(c);
    const back = (result: string) => `/app/integrations?slack=${result}`;
    const url = visit(c, 'Slack', {
      Allow: () => {
        connection.connected = true;
        return back('connected');
      },
      'Choose a workspace that is taken': () => back('taken'),
      Deny: () => back('denied'),
    });
    return c.json({ url });
  })
  .delete('/', (c) => {
    managed(c).connected = false;
    linkedByHand(c.var.organization).clear();
    return c.body(null, 204);
  })
  .patch('/preferences', async (c) => {
    Object.assign(managed(c), await read(c, { auto_create_channels: 'boolean' }));
    return c.json(statusOf(c));
  })
  .post('/members/refresh', (c) => {
    managed(c);
    return c.json(statusOf(c));
  })
  .get('/slack-people', (c) => c.json(managed(c).connected ? slackPeopleOf(c.var.organization) : []))
  .put('/people/:id{\\d+}', async (c) => {
    const member = findMember(c);
    const { slack_user_id: id } = await read(c, { slack_user_id: 'string' });
    if (statusOf(c).people.some(({ slack }) => slack?.slack_user_id === id)) {
      refuse(409, 'This person in Slack is linked to someone already.');
    }
    const chosen = slackPeopleOf(c.var.organization).find(({ slack_user_id }) => slack_user_id === id);
    linkedByHand(c.var.organization).set(member, chosen ?? refuse(404, 'This person is not in Slack any more.'));
    return c.json(statusOf(c));
  })
  .delete('/people/:id{\\d+}', (c) => {
    linkedByHand(c.var.organization).delete(findMember(c));
    return c.json(statusOf(c));
  });
