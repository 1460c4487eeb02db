/*
 * Holds the people of a sample workspace as plain constants: a user, the organization, its members
 * and their teams. The records are linked by value only, so the user repeats the name, e-mail and
 * role of member tm-1, and teams refer to members by id.
 */
import type { OrganizationProfile } from '../../lib/requests/organization-api';
import type { Team, TeamMember, WorkspaceUser } from '../data';

export const user: WorkspaceUser = {
  firstName: 'Nadia',
  lastName: 'Verholt',
  email: 'nadia@larkmoor.example',
  role: 'Administrator',
};

/**
 * The intersection type makes the name mandatory here. When merged into an invoice template, the
 * empty logo clears the template's logo without switching its display on, while the filled street
 * does switch the address on.
 */
export const organization: OrganizationProfile & { name: string } = {
  name: 'Larkmoor Ops',
  industry: 'Distribution',
  timezone: 'Pacific Time (GMT-8)',
  website: 'https://larkmoor.example',
  phone: '(503) 555-0142',
  email: 'billing@larkmoor.example',
  logoUrl: '',
  addressLine1: '2210 Alder Yard Road',
  addressLine2: 'Suite 4',
  city: 'Portland',
  state: 'OR',
  postalCode: '97210',
  country: 'US',
  onboardingCompleted: true,
};

/**
 * Role names must match the built-in ones exactly, because `normalizeRole` reads any unknown
 * spelling as Business.
 */
export const teamMembers: TeamMember[] = [
  {
    id: 'tm-1',
    name: 'Nadia Verholt',
    email: 'nadia@larkmoor.example',
    role: 'Administrator',
    department: 'Leadership',
    status: 'Active',
    lastActive: 'Just now',
  },
  {
    id: 'tm-2',
    name: 'Tomas Reyne',
    email: 'tomas@larkmoor.example',
    role: 'Business',
    department: 'Account Management',
    status: 'Active',
    lastActive: '12m ago',
  },
  {
    id: 'tm-3',
    name: 'Ilse Marchand',
    email: 'ilse@larkmoor.example',
    role: 'Business',
    department: 'Fulfillment',
    status: 'Active',
    lastActive: '1h ago',
  },
  {
    id: 'tm-4',
    name: 'Dara Linwood',
    email: 'dara@larkmoor.example',
    role: 'Finance',
    department: 'AR / AP',
    status: 'Active',
    lastActive: 'Yesterday',
  },
  {
    id: 'tm-5',
    name: 'Joss Arden',
    email: 'joss@larkmoor.example',
    role: 'Business',
    department: 'Leadership',
    status: 'Invited',
    lastActive: 'Invite pending',
  },
];

/**
 * Each member id must exist in `teamMembers`. A member may belong to several teams, as tm-1 does,
 * and an invited member such as tm-5 can already be listed.
 */
export const teams: Team[] = [
  { id: 'team-sales', name: 'Sales', memberIds: ['tm-1', 'tm-2'] },
  { id: 'team-ops', name: 'Operations', memberIds: ['tm-3'] },
  { id: 'team-finance', name: 'Finance', memberIds: ['tm-4'] },
  { id: 'team-leadership', name: 'Leadership', memberIds: ['tm-1', 'tm-5'] },
];
