import type { TeamMember } from '../state/data';

/** A member's id on the server. A member of the sample workspace has none. */
export const memberNumber = (id = '') => (/^\d+$/.test(id) ? Number(id) : undefined);

/** The members who can be asked about a work's progress, or to approve its invoices. */
export const eligibleMembers = (members: TeamMember[]) =>
  members.filter(({ id, status }) => status !== 'Disabled' && memberNumber(id) !== undefined);
