import type { Business, Owned } from '../data/business.ts';
import type { Organization, Person, Role } from '../data/people.ts';

/** The names for people in the demo tables. An established organization has its founder and one person per role. */
export type Colleague = 'founder' | 'admin' | 'finance' | 'business' | 'vendor';
export type Team = Record<Colleague, Person>;

export function teamOf({ members }: Organization): Team {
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

/** A new record's id and sharing. `onlyFor` makes it private to its owner and these people. */
export const owned = ({ nextId }: Business, team: Team, owner: Colleague, onlyFor?: Colleague[]): Owned => ({
  id: nextId(),
  owners: [team[owner]],
  guests: (onlyFor ?? []).map((colleague) => team[colleague]).filter((person) => person !== team[owner]),
  visibility: onlyFor ? 'private' : 'public',
});

export const entries = <Key extends string, Row>(table: Record<Key, Row>) => Object.entries(table) as [Key, Row][];

/** One record for each row of a table, under the row's key. */
export const mapRows = <Key extends string, Row, Made>(table: Record<Key, Row>, make: (row: Row, key: Key) => Made) =>
  Object.fromEntries(entries(table).map(([key, row]) => [key, make(row, key)])) as Record<Key, Made>;
