/*
 * Shows the current organization on a button and opens a menu to switch to another or create one.
 * `OrganizationSwitcher` holds both the open state and the state of saving, because closing
 * depends on the two together: a pending creation blocks it. The form for a new organization gets
 * the saving state as props and keeps only its own text and visibility. Success closes the menu
 * through `onDone`, while failure leaves it open with the error inside.
 */
import { type SubmitEvent, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import type { MeRecord, OrganizationMembership } from '../../auth/me';
import { currentOrganization } from '../../auth/me';
import { GhostButton, SubmitButton } from '../../kit/Button';
import { FormError, fieldClass } from '../../kit/fields/Field';
import { ChevronDownIcon, PlusIcon } from '../../kit/icons';
import { AnchoredMenu } from '../../kit/pop-ups/AnchoredMenu';
import { type Saving, useSaving } from '../../kit/use-saving';
import { initialsOf, joinParts } from '../../lib/formats/names';
import { navShell } from '../../state/roles';

/**
 * One set of classes for each `tone`: dark for the sidebar's rail, light as the default. The keys
 * are also the permitted values of `tone`, so a new look needs only a new entry.
 */
const LOOKS = {
  dark: {
    button: 'w-full rounded-md border border-rail-line px-2 py-1.5 text-left hover:bg-rail-hover -outline-offset-2',
    initials: 'size-6 rounded-sm bg-rail-on text-[0.625rem] text-rail-ink',
    name: 'font-medium text-rail-ink text-xs',
  },
  light: {
    button: 'max-w-full rounded-md py-1 text-left',
    initials: 'size-7 rounded-md bg-invert text-2xs text-on-invert',
    name: 'font-semibold text-base text-ink',
  },
};

/** A vendor's login belongs to a customer's organization, so vendors can't create their own. */
const canCreateOrganization = ({ user }: MeRecord) => navShell(user) === 'workspace';

/** Shows the current organization, with a menu for switching to another. */
export function OrganizationSwitcher({ tone = 'light' }: { tone?: keyof typeof LOOKS }) {
  const { me } = useAuth();
  // Both the open flag and the element the menu is anchored to; null means closed.
  const [trigger, setTrigger] = useState<HTMLElement | null>(null);
  // The page of a new organization loads, but the browser may let the person stay on this one.
  const creating = useSaving({ onDone: () => setTrigger(null) });
  // The menu stays open while an organization is being created, because a failure is shown inside it.
  const close = () => {
    // Covers Escape, a click outside and a second press of the button alike, since all of them end
    // here.
    if (creating.busy) return;
    setTrigger(null);
    creating.setError(null);
  };
  // Falls back to the first membership when none is current, which is then also marked as current
  // in the list. Without any membership it is undefined, and the button reads "No organization".
  const current = currentOrganization(me) ?? me?.organizations[0];
  // Comes after the hooks, which have to run in the same order at each render, whether or not `me`
  // has loaded.
  if (!me) return null;
  const name = current?.name ?? 'No organization';
  const look = LOOKS[tone];
  return (
    <>
      <button
        type="button"
        title={joinParts([name, current?.role])}
        aria-haspopup="dialog"
        aria-expanded={trigger !== null}
        onClick={({ currentTarget }) => (trigger ? close() : setTrigger(currentTarget))}
        className={`flex items-center gap-2 ${look.button}`}
      >
        <span
          aria-hidden="true"
          className={`inline-flex shrink-0 items-center justify-center font-semibold ${look.initials}`}
        >
          {initialsOf(name, 1)}
        </span>
        <span className="min-w-0 flex-1 leading-tight">
          {tone === 'dark' && <span className="block text-2xs text-rail-ink-3">Workspace</span>}
          <span className={`block truncate ${look.name}`}>{name}</span>
        </span>
        <ChevronDownIcon
          size={14}
          className={`shrink-0 text-ink-3 transition-transform ${trigger ? 'rotate-180' : ''}`}
        />
      </button>
      {trigger && (
        <AnchoredMenu
          role="dialog"
          aria-label="Switch organization"
          trigger={trigger}
          onClose={close}
          minWidth={240}
          className="p-1"
        >
          <Organizations all={me.organizations} currentId={current?.id} onChosen={() => setTrigger(null)} />
          {canCreateOrganization(me) && <NewOrganization {...creating} />}
        </AnchoredMenu>
      )}
    </>
  );
}

/**
 * `currentId` is missing for somebody who belongs to no organization; `all` is then empty as well.
 */
type OrganizationsProps = { all: OrganizationMembership[]; currentId?: number; onChosen: () => void };

function Organizations({ all, currentId, onChosen }: OrganizationsProps) {
  const { switchOrganization } = useAuth();
  return all.map(({ id, name, role }) => {
    const isCurrent = id === currentId;
    // Shows the role only where the name isn't enough. With two organizations called Fernhollow,
    // ids 1 and 4, both rows show a role, while a third with another name doesn't.
    const hasNamesake = all.some((other) => other.name === name && other.id !== id);
    return (
      <button
        key={id}
        type="button"
        title={joinParts([name, role])}
        disabled={isCurrent}
        aria-current={isCurrent || undefined}
        onClick={() => {
          // Closes the menu directly, past the check for a pending creation, and does so before
          // the switch starts.
          onChosen();
          switchOrganization(id);
        }}
        className={`-outline-offset-2 flex min-h-8 w-full shrink-0 items-center gap-2.5 rounded-md px-2 py-1 text-left text-sm max-md:min-h-10 ${isCurrent ? 'bg-accent-soft font-semibold text-accent-ink' : 'hover:bg-hover'}`}
      >
        <span className={`size-1.5 shrink-0 rounded-full ${isCurrent ? 'bg-accent' : 'bg-edge'}`} />
        <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">{name}</span>
        {hasNamesake && <span className="text-ink-3 text-xs">{role}</span>}
      </button>
    );
  });
}

/**
 * `busy` and `error` belong to the parent, but the typed name and the open form live here and are
 * lost when the menu closes.
 */
function NewOrganization({ busy, error, setError, save }: Saving) {
  const { createOrganization } = useAuth();
  const [isOpen, setIsOpen] = useState(false);
  const [name, setName] = useState('');

  // The button gives way to the form in the same spot. The hooks stand above this return so that
  // both states call the same ones.
  if (!isOpen) {
    return (
      <button
        type="button"
        onClick={() => setIsOpen(true)}
        className="-outline-offset-2 flex h-8 w-full shrink-0 items-center gap-1.5 border-line px-2 text-left text-accent-ink text-sm not-first:mt-1 not-first:border-t hover:bg-hover max-md:h-10"
      >
        <PlusIcon size={14} />
        New organization
      </button>
    );
  }

  // Enter and the Create button both arrive here. Without `preventDefault` the browser would
  // submit the form itself and load the page anew.
  function submit(event: SubmitEvent) {
    event.preventDefault();
    // Sends the name as typed; trimming only decides whether Create can be pressed. After a
    // failure the name is still in the field, so another attempt needs no retyping.
    void save(() => createOrganization(name));
  }
  // The error outlives the form because the parent holds it, so it is cleared here; otherwise it
  // would greet the person when the form opens again. The typed name is kept.
  const cancel = () => {
    setIsOpen(false);
    setError(null);
  };
  return (
    <form onSubmit={submit} className="space-y-2 border-line p-2 not-first:mt-1 not-first:border-t">
      <input
        // biome-ignore lint/a11y/noAutofocus: the field takes the place of the button that was just pressed
        autoFocus
        aria-label="Organization name"
        placeholder="Organization name"
        value={name}
        onChange={(event) => setName(event.target.value)}
        className={fieldClass}
      />
      <div className="flex gap-2">
        <SubmitButton busy={busy} disabled={!name.trim()}>
          {busy ? 'Creating…' : 'Create'}
        </SubmitButton>
        <GhostButton onClick={cancel} disabled={busy}>
          Cancel
        </GhostButton>
      </div>
      <FormError>{error}</FormError>
    </form>
  );
}
