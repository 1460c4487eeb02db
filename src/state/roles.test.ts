/*
 * Pins down how a role name and an optional permission list turn into access and navigation. A
 * name is first reduced to one of four roles, whose default grants count only when the list is
 * missing or empty; a non-empty list replaces them outright. The navigation cases build on the
 * same decision, applied to the whole set of permissions that a person holds.
 */
import { describe, expect, it } from 'vitest';
import { may, navShell, normalizeRole, roleName } from './roles';

// Matching is case-sensitive: "Admin" is a known older name for Administrator, while "admin"
// matches nothing and falls back to Business.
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

// "Operations lead" counts as Business for access, yet it is shown under its own name; only a
// missing or empty name is shown as "Business".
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
    { rule: 'decides alone', role: 'Administrator', permissions: ['view_bills'], asked: 'use_chat', holds: false },
    {
      rule: 'opens what no role does',
      role: 'Vendor',
      permissions: ['view_sensitive_documents'],
      asked: 'view_sensitive_documents',
      holds: true,
    },
    { rule: 'counts as none when empty', role: 'Business', permissions: [], asked: 'use_chat', holds: true },
    {
      rule: 'may be missing',
      role: 'Administrator',
      permissions: null,
      asked: 'view_sensitive_documents',
      holds: false,
    },
    {
      rule: 'may be missing: Finance sees all bills',
      role: 'Finance',
      permissions: null,
      asked: 'view_bills',
      holds: true,
    },
    {
      rule: 'may be missing: Finance has none of its own',
      role: 'Finance',
      permissions: null,
      asked: 'view_own_bills',
      holds: false,
    },
    {
      rule: 'may be missing for an older role name',
      role: 'Admin',
      permissions: undefined,
      asked: 'manage_settings',
      holds: true,
    },
  ] as const)('$rule', ({ role, permissions, asked, holds }) => {
    // The spread turns the readonly tuple from `as const` into the mutable array that `may`
    // accepts, and `&&` lets null and undefined through unchanged.
    expect(may(asked, { role, permissions: permissions && [...permissions] })).toBe(holds);
  });
});

// The vendor navigation needs view_own_bills and no known permission outside the vendor set. "a
// newer permission" is not among the known keys, so it changes nothing, whereas view_works tips a
// vendor into the workspace.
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
