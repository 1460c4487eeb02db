export const ROLES = ['Administrator', 'Finance', 'Business', 'Vendor'] as const;
export type Role = (typeof ROLES)[number];

/** Only the built-in roles have one. */
export const ROLE_DESCRIPTIONS: Partial<Record<string, string>> = {
  Administrator: 'Everything, including users, roles and settings.',
  Finance: 'Bills, invoices, vendors and paying them — including approve.',
  Business: 'Clients, work and invoices; own expenses. Not the vendor / AP list.',
  Vendor: 'Sends their own bills and sees only those, plus their own expenses.',
};

const admin: Role[] = ['Administrator'];
const finance: Role[] = ['Administrator', 'Finance'];
const business: Role[] = ['Administrator', 'Business'];
const staff: Role[] = ['Administrator', 'Finance', 'Business'];

/** What each role may do when the server sends no list of its own. */
const PERMISSIONS = {
  approve_bills: { label: 'Approve bills / credits', grants: finance },
  view_vendors: { label: 'View vendors', grants: finance },
  manage_vendors: { label: 'Manage vendors', grants: finance },
  view_bills: { label: 'View bills', grants: finance },
  view_own_bills: { label: 'View own bills', grants: ['Administrator', 'Business', 'Vendor'] },
  manage_bills: { label: 'Manage bills', grants: [...ROLES] },
  request_bills: { label: 'Request bills', grants: finance },
  submit_bills_for_others: { label: 'Submit bills for others', grants: finance },
  view_purchase_orders: { label: 'View purchase orders', grants: staff },
  manage_purchase_orders: { label: 'Manage purchase orders', grants: business },
  view_purchase_requests: { label: 'View purchase requests', grants: staff },
  manage_purchase_requests: { label: 'Manage purchase requests', grants: business },
  view_works: { label: 'View work', grants: staff },
  manage_works: { label: 'Manage work', grants: business },
  view_payments: { label: 'View payments', grants: finance },
  manage_payments: { label: 'Make payments', grants: finance },
  view_invoices: { label: 'View invoices / AR', grants: staff },
  manage_invoices: { label: 'Manage invoices / AR', grants: staff },
  approve_invoices: { label: 'Approve invoices', grants: finance },
  view_quotes: { label: 'View quotes / orders', grants: staff },
  manage_quotes: { label: 'Manage quotes / orders', grants: business },
  view_companies: { label: 'View customers & contacts', grants: staff },
  manage_companies: { label: 'Manage customers & contacts', grants: business },
  view_employees: { label: 'View employees', grants: staff },
  manage_employees: { label: 'Manage employees', grants: admin },
  manage_users_roles: { label: 'Manage users & roles', grants: admin },
  manage_settings: { label: 'Manage settings', grants: admin },
  use_chat: { label: 'Use chat', grants: staff },
  moderate_chat: { label: 'Moderate chat', grants: admin },
  chat_with_outsiders: { label: 'Chat with outside people', grants: admin },
  // No role grants the following by default, not even Administrator: only the server's permission list does.
  view_sensitive_documents: { label: 'View sensitive documents (W-9, W-4, I-9, bank details)', grants: [] },
} satisfies Record<string, { label: string; grants: Role[] }>;

export type PermissionKey = keyof typeof PERMISSIONS;
export type PermissionRow = { key: PermissionKey; label: string; grants: Role[] };

export const PERMISSION_KEYS = Object.keys(PERMISSIONS) as PermissionKey[];
export const DEFAULT_PERMISSION_ROWS: PermissionRow[] = PERMISSION_KEYS.map((key) => ({ key, ...PERMISSIONS[key] }));

/** Older role names. Those that mean Business need no entry, because every unknown name does. */
const LEGACY_ROLE_NAMES = new Map<string | undefined, Role>([
  ['Admin', 'Administrator'],
  ['Accountant', 'Finance'],
  ['Payer', 'Finance'],
]);

/** Permissions whose screens are not open to every organization. The roles editor does not offer them. */
export const HIDDEN_PERMISSIONS: PermissionKey[] = [
  'view_purchase_orders',
  'manage_purchase_orders',
  'view_purchase_requests',
  'manage_purchase_requests',
  'view_employees',
  'manage_employees',
];

/** Permissions that the server does not enforce. The roles editor does not offer them. */
export const UNENFORCED_PERMISSIONS: PermissionKey[] = [
  'view_vendors',
  'manage_vendors',
  'view_payments',
  'view_quotes',
  'manage_quotes',
];

/** Maps a role name from the server to one of the four roles. An unknown name becomes Business. */
export const normalizeRole = (name?: string): Role =>
  ROLES.find((role) => role === name) ?? LEGACY_ROLE_NAMES.get(name) ?? 'Business';

/** A role as people call it. An organization's own roles keep their names. */
export const roleName = (name?: string) => {
  const known = normalizeRole(name);
  return known === 'Business' && name ? name : known;
};

/** Whether a role grants a permission by default. */
export const can = (role: Role, key: PermissionKey) => (PERMISSIONS[key].grants as Role[]).includes(role);

export type MemberPermissions = { role?: string; permissions?: string[] | null };

/** Whether a person has a permission. A non-empty permission list replaces the role's default grants. */
export const may = (key: PermissionKey, { role, permissions }: MemberPermissions) =>
  permissions?.length ? permissions.includes(key) : can(normalizeRole(role), key);

/** What a vendor may have. A vendor who chats with the organization still gets the vendors' navigation. */
const VENDOR_PERMISSIONS: PermissionKey[] = [
  'view_own_bills',
  'manage_bills',
  'use_chat',
  'moderate_chat',
  'chat_with_outsiders',
];

/** Whether the person's permissions cover only their own bills. */
export function onlyOwnBills(person: MemberPermissions) {
  const held = PERMISSION_KEYS.filter((key) => may(key, person));
  return held.includes('view_own_bills') && held.every((key) => VENDOR_PERMISSIONS.includes(key));
}

/** Which navigation the person gets. */
export const navShell = (person: MemberPermissions) => (onlyOwnBills(person) ? 'vendor' : 'workspace');
