export type Role = 'Administrator' | 'Finance' | 'Business' | 'Vendor';
export type Organization = {
  id: number;
  name: string;
  /** Each member's role, by name: a built-in one, or one that the organization has added. */
  members: Map<Person, string>;
  /** Whether the organization starts with demo data. One created on the site starts empty. */
  established?: boolean;
};
export type Person = {
  id: number;
  email: string;
  name: string;
  /** Whether the person has access: by an invitation, or by completing the sign-up. */
  invited: boolean;
  /** The time of the person's last API request. */
  seenAt?: string;
  /** The states named in the person's e-mail address, as in `two-step+ana@x.co`. */
  states: State[];
};

/** Address prefixes that choose a role: `finance+ana@x.co` joins the organization of ana@x.co as Finance. */
const ROLES: Record<string, { role: Role; name: string } | undefined> = {
  admin: { role: 'Administrator', name: 'Ada Novak' },
  finance: { role: 'Finance', name: 'Finn Berg' },
  business: { role: 'Business', name: 'Bea Lindt' },
  vendor: { role: 'Vendor', name: 'Vic Moreau' },
};

/** Address prefixes that choose an account state, as in `two-step+ana@x.co`. Prefixes can be combined. */
export const STATES = {
  'two-step': 'two-step verification is on',
  required: 'has to turn it on within 5 days',
  overdue: 'has to turn it on now',
  check: 'an unusual sign-in: a code by e-mail',
  uninvited: 'has no access',
  operator: 'is a platform administrator: the console is at /admin',
};
type State = keyof typeof STATES;

function readAddress(email: string) {
  const [local = '', domain = ''] = email.split('@');
  const words = local.split('+');
  const owner = words.pop() ?? '';
  const known = words.every((word) => word in ROLES || word in STATES);
  return known ? { words, owner, ownerEmail: `${owner}@${domain}` } : { words: [], owner: local, ownerEmail: email };
}

const capital = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** All people and organizations that the API knows. */
export function directory() {
  const people = new Map<string, Person>();
  const organizations = new Map<number, Organization>();
  let lastId = 0;

  function add(email: string, name: string, invited: boolean, states: State[] = []) {
    const person: Person = { id: ++lastId, email, name, invited, states };
    people.set(email, person);
    return person;
  }

  function found(name: string, founder: Person) {
    const organization: Organization = { id: ++lastId, name, members: new Map([[founder, 'Administrator']]) };
    organizations.set(organization.id, organization);
    return organization;
  }

  const organizationsOf = (person: Person) => [...organizations.values()].filter(({ members }) => members.has(person));

  /**
   * Finds or creates the person with this address. A new one founds an organization, or joins one if it has a prefix.
   */
  function find(email: string): Person {
    const known = people.get(email);
    if (known) return known;
    const { words, owner, ownerEmail } = readAddress(email);
    if (ownerEmail === email) {
      const person = add(email, capital(owner), true);
      found(`${person.name}'s Studio`, person).established = true;
      for (const colleague of Object.keys(ROLES)) find(`${colleague}+${email}`);
      return person;
    }
    const states = words.filter((word): word is State => word in STATES);
    const { role, name } = words.map((word) => ROLES[word]).find(Boolean) ?? {
      role: 'Administrator' as const,
      name: words.map(capital).join(' '),
    };
    const person = add(email, name, !states.includes('uninvited'), states);
    if (person.invited) organizationsOf(find(ownerEmail))[0]?.members.set(person, role);
    return person;
  }

  return { add, found, find, organizationsOf, knows: (email: string) => people.has(email), organizations };
}

export type Directory = ReturnType<typeof directory>;
