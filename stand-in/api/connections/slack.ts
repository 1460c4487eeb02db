import { Hono } from 'hono';
import { connectionsOf } from '../../data/connections.ts';
import type { Env } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';

function statusOf({ var: { organization, person } }: Call) {
  const { connected, auto_create_channels } = connectionsOf(organization).slack;
  const total = [...organization.members.values()].filter((role) => role !== 'Vendor').length;
  const matched = connected ? total : 0;
  return {
    configured: true,
    connected,
    workspace: connected ? organization.name : '',
    can_manage: organization.members.get(person) === 'Administrator',
    agent: connected ? 'ready' : undefined,
    auto_create_channels,
    people: [],
    not_in_slack: [],
    in_workspace: matched,
    matched,
    total,
  };
}

export const slack = new Hono<Env>().get('/integrations/slack', (c) => c.json(statusOf(c)));
