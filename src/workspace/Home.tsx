import { type SubmitEvent, useState } from 'react';
import { useAuth } from '../auth/AuthProvider';
import type { OrganizationMembership } from '../auth/me';
import { Sheet, SheetTitle } from '../auth/Sheet';
import { MfaEnroll } from '../auth/two-step/MfaEnroll';
import { SecondaryButton, SubmitButton } from '../kit/Button';
import { FormError, TextField } from '../kit/Field';
import { openInWorkspace, useAddress } from '../lib/address';
import { describeApiError } from '../lib/api-error';
import { BRAND_TAGLINE } from '../lib/settings';

/** Who is here, for which organization, and the ways on. */
export function Home() {
  const { user, me, error, signOut, reloadMe } = useAuth();
  const address = useAddress();
  const settingUp = address?.pathname.startsWith('/app/settings/my-account') && me?.mfa && !me.mfa.enrolled;
  if (settingUp) {
    const back = () => {
      openInWorkspace('/app');
      reloadMe();
    };
    return (
      <Sheet footer={<SecondaryButton onClick={() => openInWorkspace('/app')}>Not now</SecondaryButton>}>
        <MfaEnroll onDone={back} />
      </Sheet>
    );
  }

  const name = me?.user.display_name || user?.displayName;
  const current = me?.organizations.find(({ id }) => id === me.user.organization_id);
  return (
    <Sheet footer={user && <SecondaryButton onClick={() => void signOut()}>Sign out</SecondaryButton>}>
      <SheetTitle title={name ? `Hello, ${name}` : 'Welcome to Plovrin'}>
        {current ? (
          <>
            You work for <b className="font-semibold text-ink">{current.name}</b>.
          </>
        ) : (
          BRAND_TAGLINE
        )}
      </SheetTitle>
      {me && (
        <>
          <Organizations others={me.organizations.filter((one) => one !== current)} />
          <NewOrganization />
        </>
      )}
      <FormError>{error}</FormError>
    </Sheet>
  );
}

function Organizations({ others }: { others: OrganizationMembership[] }) {
  const { switchOrganization } = useAuth();
  if (others.length === 0) return null;
  return (
    <section className="mt-8">
      <h2 className="text-base font-semibold">Your other organizations</h2>
      <ul className="mt-2 divide-y divide-line border-line border-y">
        {others.map(({ id, name, role }) => (
          <li key={id} className="flex items-center gap-3 py-2.5">
            <span className="min-w-0 flex-1">
              <span className="block truncate font-medium">{name}</span>
              <span className="block text-ink-3 text-xs">{role}</span>
            </span>
            <SecondaryButton size="sm" title={`Switch to ${name}`} onClick={() => switchOrganization(id)}>
              Switch
            </SecondaryButton>
          </li>
        ))}
      </ul>
    </section>
  );
}

function NewOrganization() {
  const { createOrganization } = useAuth();
  const [name, setName] = useState('');
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState('');

  async function submit(event: SubmitEvent) {
    event.preventDefault();
    setBusy(true);
    setError('');
    try {
      await createOrganization(name); // The page of the new organization is loading now.
    } catch (failure) {
      setError(describeApiError(failure));
      setBusy(false);
    }
  }

  return (
    <form onSubmit={submit} className="mt-8 space-y-4">
      <TextField label="New organization" required value={name} onChange={(event) => setName(event.target.value)} />
      <SubmitButton busy={busy} disabled={!name.trim()}>
        {busy ? 'Creating…' : 'Create organization'}
      </SubmitButton>
      <FormError>{error}</FormError>
    </form>
  );
}
