import { describe, expect, it } from 'vitest';
import { may, navShell, normalizeRole, roleName } from './roles';

it('reads every role name as one of the four', () => {
  const names = [undefined, '', 'Admin', 'admin', 'Accountant', 'Payer', 'Sales', 'Owner', 'Finance', 'Vendor'];
  expect(names.map(normalizeRole)).toEqual([
    'Business',
    'Business',
    'Administrator',
    'Business',
    'Finance',
    'Finance',
    'Business',
    'Business',
    'Finance',
    'Vendor',
  ]);
});

it('calls a role by its own name', () => {
  expect([undefined, 'Admin', 'Payer', 'Vendor', 'Operations lead'].map(roleName)).toEqual([
    'Business',
    'Administrator',
    'Finance',
    'Vendor',
    'Operations lead',
  ]);
});

describe('the list of the server', () => {
  it.each([
    ['decides alone', 'use_chat', 'Administrator', ['view_bills'], false],
    ['opens what no role does', 'view_sensitive_documents', 'Vendor', ['view_sensitive_documents'], true],
    ['counts as none when empty', 'use_chat', 'Business', [], true],
    ['may be missing', 'view_sensitive_documents', 'Administrator', null, false],
    ['may be missing: Finance sees all bills', 'view_bills', 'Finance', null, true],
    ['may be missing: Finance has none of its own', 'view_own_bills', 'Finance', null, false],
    ['may be missing for an older role name', 'manage_settings', 'Admin', undefined, true],
  ] as const)('%s', (_, key, role, permissions, holds) => {
    expect(may(key, { role, permissions: permissions && [...permissions] })).toBe(holds);
  });
});

it.each([
  ['Vendor', [], 'vendor'],
  ['Business', [], 'workspace'],
  ['Finance', [], 'workspace'],
  ['Administrator', [], 'workspace'],
  ['somebody else', [], 'workspace'],
  ['Business', ['view_own_bills'], 'vendor'],
  ['Business', ['view_own_bills', 'manage_bills', 'a newer permission'], 'vendor'],
  ['Vendor', ['manage_bills'], 'workspace'],
  ['Vendor', ['view_own_bills', 'view_bills'], 'workspace'],
  ['Vendor', ['view_own_bills', 'manage_bills', 'use_chat', 'chat_with_outsiders'], 'vendor'],
  ['Vendor', ['view_own_bills', 'use_chat', 'view_works'], 'workspace'],
])('%s with %j gets the navigation of the %s', (role, permissions, shell) => {
  expect(navShell({ role, permissions })).toBe(shell);
});
