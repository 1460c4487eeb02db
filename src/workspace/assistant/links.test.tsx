import { expect, it } from 'vitest';
import type { MeRecord } from '../../auth/me';
import { sampleWorkspace } from '../../sample-ledger/sample-workspace';
import { createWorkspace } from '../workspace';
import { assistantLinks, labelOf } from './links';

const me = (role: string): MeRecord => ({
  user: { id: 1, email: 'ana@x.co', display_name: 'Ana', role, permissions: [], organization_id: 1 },
  organizations: [],
  platform_admin: false,
});

it.each([
  ['Administrator', 'Invoices, Bills, Expenses, Clients, Vendors, Documents, Chat (@2), Help chat'],
  ['Business', 'Invoices, Expenses, Clients, Documents, Chat (@2), Help chat'],
  ['Vendor', 'My expenses, My bills, Chat (@2), Help chat'],
  ['sample', 'Invoices, Bills, Expenses, Clients, Vendors, Documents, Help chat'],
])('takes the person to what they may see: %s', (who, labels) => {
  const isSample = who === 'sample';
  const session = { user: null, me: isSample ? null : me(who), getToken: async () => '' };
  const w = createWorkspace(session, new URL('http://site.test/app'), isSample ? sampleWorkspace() : undefined);
  w.setState({ chat: { unread: 5, mentions: 2, available: true, loaded: true } });
  const links = assistantLinks(w.getState()).map((link) => labelOf(link, w.getState().chat));
  expect(links.join(', ')).toBe(labels);
});
