/*
 * Edits the organization's own details. State holds only the changed fields and what stood in them
 * before; the form shows the `organization` prop with those edits laid over it, so a newly read
 * record shows through wherever nothing was typed. Saving, changing the logo and filling from the
 * website share one `save`, and `busyWith` says which of them is running. With a token a logo
 * change is stored at once, while without one it waits for the form to be saved.
 */
import { useState } from 'react';
import { FileButton } from '../../files/FileButton';
import { uploadFile } from '../../files/file-api';
import { LinkButton, SecondaryButton, SubmitButton } from '../../kit/Button';
import { TextField } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { askConfirm } from '../../kit/pop-ups/ask';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useSaving } from '../../kit/use-saving';
import { useTyped } from '../../kit/use-typed';
import { readDataAddress } from '../../lib/device/data-address';
import { isEqual } from '../../lib/is-equal';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import {
  extractOrganization,
  type OrganizationProfile,
  removeOrganizationLogo,
  setOrganizationLogo,
} from '../../lib/requests/organization-api';
import { type FormEdit, looksSame } from '../../lib/requests/same-record';
import { SettingsCard } from '../SettingsCard';
import { useMarkSaved } from '../SettingsSectionBody';
import { type Message, MessageModal } from './MessageModal';
import {
  ADDRESS_REFUSED,
  inputsOf,
  isAddressRefused,
  NOT_FETCHED,
  type TypedField,
  typedFieldsOf,
} from './organization-fields';
import { AddressInputs, LogoPicture } from './profile-fields';

const TIME_ZONE_OPTIONS = [
  'Pacific Time (GMT-8)',
  'Mountain Time (GMT-7)',
  'Central Time (GMT-6)',
  'Eastern Time (GMT-5)',
].map((zone) => ({ value: zone, label: zone }));

const MAX_LOGO_BYTES = 2 * 1024 * 1024;
/**
 * Both limits are inclusive of their edge: a PNG of exactly 2,097,152 bytes passes, one byte more
 * does not. The file button accepts any image, so a GIF can be picked and is turned down here.
 */
const isUsableLogo = ({ type, size }: File) => ['image/png', 'image/jpeg'].includes(type) && size <= MAX_LOGO_BYTES;

const confirmReplacing = () =>
  askConfirm({
    title: 'Replace unsaved changes?',
    message: "Fill from website will replace changes you haven't saved. Extract first, then edit.",
    confirmLabel: 'Continue',
    tone: 'accent',
  });

type OrganizationFormProps = {
  organization: OrganizationProfile;
  /** Until the record has been read, a save would overwrite it with empty fields. */
  organizationReady: boolean;
  /** The record could not be read, which the caller says. */
  hasFailed: boolean;
  /**
   * When false, the whole fieldset is disabled and a line naming `role` says why.
   */
  canManage: boolean;
  role: string;
  /** Without `getToken`, a logo is kept in the form and saved with it. */
  getToken?: TokenGetter;
  /** Shows its own failure, and rejects. */
  onSaveOrganization: (edit: FormEdit<OrganizationProfile>) => Promise<unknown>;
  /**
   * Receives the record that came back from a logo change or a fill. The form reads `organization`
   * from its props, so the new values show only once the caller passes them back in.
   */
  onOrganizationSynced: (profile: OrganizationProfile) => void;
  onStartOnboarding: () => void;
};

/** What was typed and is not saved yet, and what stood in the same fields before. */
type Edited = {
  edits: Partial<OrganizationProfile>;
  before: Partial<OrganizationProfile>;
};
const UNEDITED: Edited = { edits: {}, before: {} };
/**
 * Pairs each edited field with its value in `profile`. Edits of `{ phone: 'B' }` on a profile
 * whose phone is 'A' give a `before` of `{ phone: 'A' }`; fields that were not edited stay out of
 * both.
 */
const editedFrom = (profile: OrganizationProfile, edits: Edited['edits']): Edited => ({
  edits,
  before: Object.fromEntries(Object.keys(edits).map((field) => [field, profile[field as keyof OrganizationProfile]])),
});

export function OrganizationForm(props: OrganizationFormProps) {
  const { organization, organizationReady, hasFailed, canManage, role, getToken, onOrganizationSynced } = props;
  const markSaved = useMarkSaved();
  const [message, setMessage] = useState<Message | null>(null);
  const { busy, busyWith, save } = useSaving<'save' | 'upload' | 'remove' | 'fill'>();
  const area = useKeptFocus<HTMLFormElement>(busy);

  const stored = typedFieldsOf(organization);
  /** They stay when the record is read again. */
  const [{ edits, before }, setEdited] = useTyped(
    'organization',
    UNEDITED,
    (typed) => !looksSame(typed.edits, typed.before),
  );
  // The edits must come last, so that they win over the stored values. An empty string wins too:
  // `logoUrl: ''` hides a stored logo.
  const form = { ...stored, logoUrl: organization.logoUrl, ...edits };
  // The older `before` is spread last, so a field keeps the value it had when its first edit was
  // made. If the phone was 'A' when 'B' was typed, and the record is then read again with 'C',
  // typing 'D' still leaves 'A' in `before`.
  const change = (changes: Partial<OrganizationProfile>) =>
    setEdited((now) => ({
      edits: { ...now.edits, ...changes },
      before: { ...editedFrom(organization, changes).before, ...now.before },
    }));
  // The answer to a save or a fill replaces the form, and would drop what was typed meanwhile.
  const readOnly = busyWith === 'save' || busyWith === 'fill';
  // The text fields take their props from here, so the lock reaches them together. The time zone
  // select does not, and is given `readOnly` separately.
  const input = (field: TypedField) => ({ ...inputsOf(form, change)(field), readOnly });

  async function saveOrganization() {
    // `shown` puts the old values back under the edited fields, so that it differs from `typed` by
    // what the person changed. With 'A' in `before`, 'B' in `edits` and a newer 'C' in the record,
    // it carries 'A' and `typed` carries 'B'. `onboardingCompleted` becomes true only where it was
    // null or undefined; false stays false.
    await props.onSaveOrganization({
      shown: { ...organization, ...before },
      typed: { ...organization, ...edits, onboardingCompleted: organization.onboardingCompleted ?? true },
      // Keeps the edits but takes their `before` from the record passed as `now`, so the next
      // attempt starts from that record.
      show: (_, now) => setEdited(editedFrom(now, edits)),
    });
    // Reached only after a successful save: a rejection leaves at the `await` above, and what was
    // typed stays in the form.
    setEdited(UNEDITED);
    markSaved();
  }

  // The server has the new logo by now, so any logo edit is dropped; left in place, it would cover
  // the saved logo in `form`. Edits to other fields stay unsaved and untouched.
  function takeLogo(saved: OrganizationProfile) {
    const withoutLogo = ({ logoUrl, ...others }: Partial<OrganizationProfile>) => others;
    setEdited((now) => ({ edits: withoutLogo(now.edits), before: withoutLogo(now.before) }));
    onOrganizationSynced(saved);
  }
  // `verb` does two jobs: it fills in the failure text, as in "Could not upload the logo", and it
  // is the name that `busyWith` reports, which puts the busy state on the right button.
  const changeLogo = (verb: 'upload' | 'remove', send: () => Promise<void>) =>
    save(
      () =>
        send().catch((failure) => {
          setMessage({ title: 'Logo', message: `Could not ${verb} the logo: ${describeApiError(failure)}` });
          // `save` tells it where the person has left the settings.
          throw failure;
        }),
      verb,
    );

  async function uploadOrganizationLogo(file: File) {
    // Without a server the picture becomes a data address and waits among the edits. The type and
    // size limits below apply to files that are about to be uploaded.
    if (!getToken) return change({ logoUrl: await readDataAddress(file) });
    if (!isUsableLogo(file)) return setMessage({ title: 'Logo', message: 'Use a PNG or JPEG image up to 2 MB.' });
    // The file has to be uploaded first, because the logo is set by the id that this returns. If
    // the second request fails, `takeLogo` is not reached and the form goes on showing the earlier
    // logo.
    const { id } = await uploadFile(file, { purpose: 'logo' }, getToken);
    takeLogo(await setOrganizationLogo(id, organization.logoUrl, getToken));
  }

  async function removeLogo() {
    if (getToken) takeLogo(await removeOrganizationLogo(getToken));
    else change({ logoUrl: '' });
  }

  async function fillOrganizationFromWebsite(getToken: TokenGetter) {
    // Asks only when a typed field differs from the stored record. The question comes before
    // `save`, so the form is not yet busy while it is open, and declining leaves everything as it
    // was.
    if (!isEqual(typedFieldsOf(form), stored) && !(await confirmReplacing())) return;
    // `stored` and `hasFailed` here belong to the answer and hide the outer ones of the same name.
    // What was found is put in the form even when `hasFailed` is set; the message is then shown as
    // well.
    const take = ({ found, stored, hasFailed }: Awaited<ReturnType<typeof extractOrganization>>) => {
      onOrganizationSynced(stored);
      // Replaces the earlier edits instead of adding to them, which is what the person agreed to
      // above. The found values are edits over the answer's record, so they still need the form to
      // be saved.
      setEdited(editedFrom(stored, found));
      if (hasFailed) setMessage(NOT_FETCHED);
    };
    // The failure ends here as a message, so `save` does not see a rejection. The edits are not
    // touched.
    const fail = (failure: unknown) => setMessage(isAddressRefused(failure) ? ADDRESS_REFUSED : NOT_FETCHED);
    await save(() => extractOrganization(form.website, getToken).then(take, fail), 'fill');
  }

  return (
    <SettingsCard
      title="Organization information"
      detail="Your own legal entity — the details that appear on invoices you send. Not to be confused with Clients, which are the customers and suppliers you trade with."
      action={
        <SecondaryButton size="sm" className="tap" disabled={!organizationReady} onClick={props.onStartOnboarding}>
          Replay onboarding
        </SecondaryButton>
      }
    >
      <form
        ref={area}
        noValidate
        className="outline-none"
        onSubmit={(event) => {
          // Otherwise the browser would submit the form itself and load a new page.
          event.preventDefault();
          void save(saveOrganization, 'save');
        }}
      >
        <fieldset disabled={!canManage || !organizationReady} className="flex min-w-0 gap-x-6 gap-y-4 max-sm:flex-col">
          <div className="shrink-0 sm:w-32">
            <p className="mb-1.5 font-medium text-ink text-xs">Logo</p>
            <LogoPicture url={form.logoUrl} without="None" />
            <div className="mt-2 flex gap-1.5">
              <FileButton
                label="Upload"
                size="sm"
                accept="image/*"
                disabled={busy}
                busy={busyWith === 'upload'}
                onFiles={([file]) => changeLogo('upload', () => uploadOrganizationLogo(file))}
              />
              {form.logoUrl && (
                <SecondaryButton
                  size="sm"
                  disabled={busy}
                  busy={busyWith === 'remove'}
                  onClick={() => changeLogo('remove', removeLogo)}
                >
                  Remove
                </SecondaryButton>
              )}
            </div>
          </div>
          <div className="grid min-w-0 flex-1 grid-cols-1 gap-4 sm:grid-cols-2">
            <div className="col-span-full">
              <TextField label="Company name" {...input('name')} />
            </div>
            <div>
              <TextField label="Website" inputMode="url" {...input('website')} />
              {getToken && (
                <LinkButton
                  className="tap mt-1.5 text-xs"
                  disabled={busy}
                  onClick={() => fillOrganizationFromWebsite(getToken)}
                >
                  {busyWith === 'fill' ? 'Fetching…' : 'Fill from website'}
                </LinkButton>
              )}
            </div>
            <TextField label="Industry" {...input('industry')} />
            <TextField label="Phone" type="tel" placeholder="+1 (415) 555-0100" {...input('phone')} />
            <TextField label="Billing email" type="email" placeholder="billing@company.example" {...input('email')} />
            <AddressInputs
              legend="Address (on invoices)"
              names={{ street: 'Street address', suite: 'Apt, suite, etc. (optional)', postalCode: 'Postal' }}
              input={input}
            />
            <SelectField
              label="Default time zone"
              value={form.timezone}
              options={TIME_ZONE_OPTIONS}
              disabled={readOnly}
              onChange={(timezone) => change({ timezone })}
            />
            <div className="col-span-full flex flex-wrap items-center gap-3 text-ink-3">
              <SubmitButton disabled={busy} busy={busyWith === 'save'}>
                Save organization
              </SubmitButton>
              {!canManage && <p>Your {role} role cannot change organization settings.</p>}
              {canManage && !organizationReady && !hasFailed && <p role="status">Loading the organization…</p>}
            </div>
          </div>
        </fieldset>
      </form>
      {message && <MessageModal {...message} onClose={() => setMessage(null)} />}
    </SettingsCard>
  );
}
