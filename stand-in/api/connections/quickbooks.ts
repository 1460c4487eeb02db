import { Hono } from 'hono';
import type { QuickBooksStatus } from '../../../src/connections/quickbooks-api.ts';
import { connectionsOf } from '../../data/connections.ts';
import type { Env } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';

function statusOf({ var: { organization } }: Call): QuickBooksStatus {
  const { connected, preferences } = connectionsOf(organization).quickBooks;
  return { configured: true, connected, company_name: connected ? organization.name : '', preferences };
}

export const quickBooks = new Hono<Env>().get('/integrations/quickbooks', (c) => c.json(statusOf(c)));
