import { type Context, Hono } from 'hono';
import type { ApiSharing } from '../../src/state/sharing.ts';
import { type Business, forget, type Owned } from '../data/business.ts';
import type { Person } from '../data/people.ts';
import { demand, may, type Right } from '../data/rights.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { type Env, invalid, isObject, readBody, refuse } from './answers.ts';

export type Call = Context<Env>;

type OtherOwnerField = 'created_by_user_id' | 'claimant_user_id';
type Kind<Row extends Owned, Wire> = {
  path: string;
  /** The record's name in messages, such as "invoice". */
  noun: string;
  all: (business: Business) => Row[];
  /** One of these rights is enough to see the list. */
  see: Right | Right[];
  manage: Right;
  /** Whether the caller may see a row, where the `see` right alone does not decide it. */
  isFor?: (c: Call, row: Row) => boolean;
  /** Whether a row matches the query of a list request. */
  isAskedFor?: (query: Record<string, string | undefined>, row: Row) => boolean;
  canDelete?: (c: Call, row: Row) => boolean;
  /** The field that names the first owner, where it is not `owner_user_id`. */
  ownerField?: OtherOwnerField;
  show: (c: Call, row: Row) => Omit<Wire, keyof ApiSharing | OtherOwnerField>;
};

export const isOpenTo = ({ visibility, owners, guests }: Owned, person: Person) =>
  visibility === 'public' || owners.includes(person) || guests.includes(person);

export function sharingOf({ owners: [owner, ...others], guests, visibility }: Owned): ApiSharing {
  const grant = (role: string) => (person: Person) => ({ user_id: person.id, name: person.name, role });
  return {
    owner_user_id: owner?.id ?? null,
    visibility,
    access: [...others.map(grant('Owner')), ...guests.map(grant('Access'))],
  };
}

const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Builds the listing, reading, deleting and sharing that all kinds of record have in common. */
export function records<Row extends Owned, Wire>(kind: Kind<Row, Wire>) {
  const { path, noun, all, see, manage, ownerField = 'owner_user_id', show } = kind;
  const nouns = path.slice(1).replace('-', ' ');
  const isFor = (c: Call, row: Row) => isOpenTo(row, c.var.person) && (kind.isFor?.(c, row) ?? true);
  const canDelete = (c: Call, row: Row) => may(c, manage) && (kind.canDelete?.(c, row) ?? true);

  const answer = (c: Call, row: Row) => {
    const { owner_user_id, ...sharing } = sharingOf(row);
    return { ...show(c, row), ...sharing, [ownerField]: owner_user_id, can_delete: canDelete(c, row) };
  };

  function listed(c: Call) {
    demand(c, see, `see ${nouns}`);
    return all(businessOf(c.var.organization)).filter((row) => isFor(c, row));
  }
  /** Finds a record by id, by default the id in the path. Answers 404 if the caller can't see it. */
  function find(c: Call, id = Number(c.req.param('id'))) {
    const row = listed(c).find((one) => one.id === id);
    return row ?? refuse(404, `This ${noun} does not exist any more, or is not shared with you.`);
  }

  const routes = new Hono<Env>()
    .get(path, (c) => {
      const asked = listed(c).filter((row) => kind.isAskedFor?.(c.req.query(), row) ?? true);
      return c.json(asked.map((row) => answer(c, row)));
    })
    .get(`${path}/:id{\\d+}`, (c) => c.json(answer(c, find(c))))
    .delete(`${path}/:id{\\d+}`, (c) => {
      const row = find(c);
      demand(c, manage, `delete ${nouns}`);
      if (!canDelete(c, row)) refuse(409, `This ${noun} can't be deleted any more.`);
      forget(businessOf(c.var.organization), row.id);
      return c.body(null, 204);
    })
    .put(`${path}/:id{\\d+}/access`, async (c) => {
      const row = find(c);
      const { visibility, access, owner_user_id, owner_user_ids } = await readBody(c);
      if (!row.owners.includes(c.var.person)) {
        if (owner_user_ids || owner_user_id) demand(c, manage, `change who owns ${nouns}`);
        // As in the workspace, every colleague who can open a record can share it, but no vendor.
        demand(c, 'view_companies', `share ${nouns}`);
      }
      if (visibility !== 'public' && visibility !== 'private') {
        return invalid('visibility', "Input should be 'public' or 'private'");
      }
      const members = [...c.var.organization.members.keys()];
      const people = (ids: unknown[], field: string) =>
        ids.map((id) => members.find((member) => member.id === id) ?? invalid(field, 'This person is not a member'));
      if (owner_user_ids) row.owners = people(list(owner_user_ids), 'owner_user_ids');
      else if (owner_user_id) row.owners = people([owner_user_id], 'owner_user_id');
      if (access) {
        const ids = list(access).map((grant) => isObject(grant) && grant.user_id);
        row.guests = people(ids, 'access').filter((person) => !row.owners.includes(person));
      }
      row.visibility = visibility;
      return c.json(answer(c, row));
    });
  return { routes, find, listed, answer };
}
