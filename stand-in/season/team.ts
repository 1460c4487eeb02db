import type { Organization, Person, Role } from '../people.ts';

/** Who a record of the season belongs to. Somebody's own organization has one person for each role. */
export type Colleague = 'founder' | 'admin' | 'finance' | 'business' | 'vendor';

export function teamOf({ members }: Organization): Record<Colleague, Person> {
  const [founder] = members.keys();
  if (!founder) throw new Error('An organization has at least its founder.');
  const first = (wanted: Role) =>
    [...members].find(([person, role]) => role === wanted && person !== founder)?.[0] ?? founder;
  return {
    founder,
    admin: first('Administrator'),
    finance: first('Finance'),
    business: first('Business'),
    vendor: first('Vendor'),
  };
}
