import type { ReactNode } from 'react';
import { AppSelect } from '../../kit/fields/AppSelect';
import { Checkbox } from '../../kit/fields/Field';
import { LockIcon, UsersIcon, XIcon } from '../../kit/icons';
import { StatusPill } from '../../kit/StatusPill';
import type { AccessGrant, SharePerson, Visibility } from '../../state/sharing';
import { Initials } from '../Initials';

type ShareAccessEditorProps = {
  /** The noun for the record: "company", "work", "expense", or "batch" for a set of documents. */
  noun: string;
  visibility: Visibility;
  onVisibility: (visibility: Visibility) => void;
  people: SharePerson[];
  grants: AccessGrant[];
  onGrants: (grants: AccessGrant[]) => void;
  /** The ids of the people who keep access whatever is ticked. */
  lockedIds: string[];
  /** With `ownerIds`, the editor shows the owners. */
  ownerIds?: string[];
  onOwners?: (ownerIds: string[]) => void;
  canChangeOwner?: boolean;
  publicLabel?: string;
  privateLabel?: string;
};

/** Edits who owns a record and who else can open it. The enclosing dialog holds the state and saves it. */
export function ShareAccessEditor({
  noun,
  visibility,
  onVisibility,
  people,
  grants,
  onGrants,
  lockedIds,
  ownerIds,
  onOwners,
  canChangeOwner = false,
  publicLabel = 'Public',
  privateLabel = 'Private',
}: ShareAccessEditorProps) {
  const choices = [
    { value: 'public', label: publicLabel, Icon: UsersIcon },
    { value: 'private', label: privateLabel, Icon: LockIcon },
  ] as const;

  return (
    <div className="space-y-5">
      {ownerIds && (
        <Owners
          people={people}
          ownerIds={ownerIds}
          onOwners={canChangeOwner ? onOwners : undefined}
          note={`Owners get every notification about ${recordPhrase(noun)}: payments, approvals, comments and changes. Everyone else with access can open it, but is not notified unless someone mentions them.${
            canChangeOwner ? '' : ' Only an owner or an Administrator can change the owners.'
          }`}
        />
      )}
      <Section title="Who can open this" note={whoCanOpen(noun, visibility)}>
        <div className="grid grid-cols-2 gap-2">
          {choices.map(({ value, label, Icon }) => (
            <button
              key={value}
              type="button"
              aria-pressed={value === visibility}
              onClick={() => onVisibility(value)}
              className={`flex h-9 min-w-0 items-center gap-2.5 rounded-md border px-3 text-left font-medium text-sm transition-colors max-md:h-11 ${
                value === visibility
                  ? 'border-accent bg-accent-soft text-accent-ink'
                  : 'border-edge bg-panel text-ink-2 hover:bg-hover hover:text-ink'
              }`}
            >
              <Icon size={14} className="shrink-0" />
              <span className="truncate">{label}</span>
            </button>
          ))}
        </div>
      </Section>
      {visibility === 'private' && (
        <People people={people} grants={grants} onGrants={onGrants} lockedIds={lockedIds} ownerIds={ownerIds ?? []} />
      )}
    </div>
  );
}

const recordPhrase = (noun: string) => (noun === 'batch' ? 'these documents' : `this ${noun}`);

function whoCanOpen(noun: string, visibility: Visibility) {
  if (noun === 'batch') {
    return visibility === 'public'
      ? 'Anyone in your organization can see these documents.'
      : 'Only you and the people you tick can see these documents.';
  }
  const record = recordPhrase(noun);
  return visibility === 'public'
    ? `Anyone in your organization can open ${record}. What each person can do comes from their role. The client cannot see it.`
    : `Only the owner and the people you tick can open ${record}. What each person can do comes from their role in the organization.`;
}

const Section = ({ title, note, children }: { title: string; note: string; children: ReactNode }) => (
  <fieldset className="min-w-0">
    <legend className="mb-1.5 font-medium text-ink text-xs">{title}</legend>
    {children}
    <p className="mt-1.5 text-ink-3 text-xs">{note}</p>
  </fieldset>
);

type OwnersProps = {
  people: SharePerson[];
  ownerIds: string[];
  /** Undefined when the viewer may not change the owners. */
  onOwners: ((ownerIds: string[]) => void) | undefined;
  note: string;
};

function Owners({ people, ownerIds, onOwners, note }: OwnersProps) {
  const others = people.filter(({ id }) => !ownerIds.includes(id));
  return (
    <Section title={ownerIds.length === 1 ? 'Owner' : 'Owners'} note={note}>
      <div tabIndex={-1} className="flex flex-wrap gap-2 outline-none">
        {ownerIds.map((id) => {
          const name = people.find((person) => person.id === id)?.name ?? 'Someone';
          return (
            <span
              key={id}
              className="inline-flex h-7 min-w-0 items-center gap-1.5 rounded-md bg-press pr-2 pl-1 font-medium text-xs"
            >
              <Initials name={name} look="solid" size="sm" />
              <span className="truncate">{name}</span>
              {onOwners && ownerIds.length > 1 && (
                <button
                  type="button"
                  aria-label={`Remove ${name} as owner`}
                  title={`Remove ${name} as owner`}
                  onClick={({ currentTarget }) => {
                    // Removing an owner removes this button, so the focus moves to the owner list first.
                    currentTarget.parentElement?.parentElement?.focus();
                    onOwners(ownerIds.filter((other) => other !== id));
                  }}
                  className="tap -mr-1.5 inline-flex size-6 items-center justify-center rounded-sm text-ink-3 hover:text-ink"
                >
                  <XIcon size={12} />
                </button>
              )}
            </span>
          );
        })}
        {onOwners && others.length > 0 && (
          <AppSelect
            size="sm"
            aria-label="Add an owner"
            placeholder="Add an owner…"
            value=""
            options={others.map(({ id, name }) => ({ value: id, label: name }))}
            onChange={(id) => onOwners([...ownerIds, id])}
            className="w-40"
          />
        )}
      </div>
    </Section>
  );
}

type PeopleProps = Pick<ShareAccessEditorProps, 'people' | 'grants' | 'onGrants' | 'lockedIds'> & {
  ownerIds: string[];
};

const People = ({ people, grants, onGrants, lockedIds, ownerIds }: PeopleProps) => (
  <ul aria-label="People with access" className="-mt-2 divide-y divide-line rounded-lg border border-line">
    {people.map(({ id, name, role }) => {
      const isLocked = lockedIds.includes(id);
      const without = grants.filter(({ userId }) => userId !== id);
      const tag = ownerIds.includes(id) ? 'Owner' : isLocked && 'You';
      return (
        <li key={id} className="px-3">
          <Checkbox
            checked={isLocked || without.length < grants.length}
            disabled={isLocked}
            onChange={(isTicked) => onGrants(isTicked ? [...without, { userId: id, name, role }] : without)}
            label={
              <span className="flex min-h-9.5 min-w-0 flex-1 items-center gap-2.5 py-1.5 max-md:min-h-11">
                <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">{name}</span>
                <span className="text-ink-3 text-xs">{role}</span>
                {tag && <StatusPill>{tag}</StatusPill>}
              </span>
            }
          />
        </li>
      );
    })}
  </ul>
);
