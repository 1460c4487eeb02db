/*
 * Loads a company, shows it in a form, and sends the server only what differs. Until the first
 * change the form displays the loaded values; from then on `edited` takes their place. Saving
 * passes the loaded values and the form to `saveOver`, with functions that read the company again,
 * send a patch and update the dialog. The saved row is then converted for `onSaved`.
 */
import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { LinkButton } from '../../kit/Button';
import { TextField } from '../../kit/fields/Field';
import { LoadFailure } from '../../kit/LoadFailure';
import { FormDialog } from '../../kit/pop-ups/FormDialog';
import { LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import type { Saving } from '../../kit/use-saving';
import { editsOf } from '../../lib/is-equal';
import { saveOver } from '../../lib/requests/same-record';
import { AddressGroup } from '../../records/address/AddressGroup';
import { addressFromApi, addressToApi, BLANK_COMPANY_ADDRESS } from '../../records/address/address-fields';
import type { PlatformCompany } from '../../state/company';
import { getCompany, patchCompany } from '../company-api';
import { type ApiCompany, companyTypeOf, toPlatformCompany } from '../company-list';
import { isVendor } from '../company-rules';
import { CompanyFlags } from './CompanyFlags';

/**
 * The first load and the later read both pass through here, so they can be compared field by
 * field. Only an explicit false makes a company inactive; a missing `active` counts as active.
 */
const formOf = (row: ApiCompany) => ({
  name: row.name,
  type: companyTypeOf(row.type),
  industry: row.industry ?? '',
  website: row.website ?? '',
  active: row.active !== false,
  isContractor: Boolean(row.track_1099),
  billing: addressFromApi(row, 'billing') ?? BLANK_COMPANY_ADDRESS,
  shipping: addressFromApi(row, 'shipping') ?? BLANK_COMPANY_ADDRESS,
});
type Form = ReturnType<typeof formOf>;

/**
 * Trimming comes before the comparison, so 'Orvik ' against a stored 'Orvik' is no change. The
 * 1099 setting is left out for a plain customer, whose form has no box for it.
 */
const fieldsOf = ({ name, type, industry, website, active, isContractor }: Form) => ({
  name: name.trim(),
  type,
  industry: industry.trim(),
  website: website.trim(),
  active,
  ...(isVendor({ type }) && { track_1099: isContractor }),
});

/** The fields to send. A changed address is sent whole. */
function changesIn(form: Form, stored: Form) {
  // Addresses are compared as the form holds them, the other fields only after `fieldsOf` has
  // trimmed them and given them the API's names.
  const { billing, shipping } = editsOf(form, stored);
  return {
    ...editsOf(fieldsOf(form), fieldsOf(stored)),
    ...addressToApi('billing', billing),
    ...addressToApi('shipping', shipping),
  };
}

/** Focuses the first field once it has loaded, unless the person has moved the focus. */
function takeFocusFromDialog(field: HTMLInputElement | null) {
  // Nothing happens if the focus is already in another field, since that does not contain this
  // one. The function is defined outside the component so that React calls it when the field
  // appears and not after each render, which could pull the focus back.
  if (document.activeElement?.contains(field)) field?.focus();
}

type EditCompanyModalProps = {
  /** The server's numeric id of the company. */
  companyId: number;
  /** Kept by the page, because a save goes on after "Cancel". */
  saving: Saving;
  onClose: () => void;
  onSaved: (company: PlatformCompany) => void;
};

/** Edits a company, starting from a fresh copy loaded from the server. */
export function EditCompanyModal({ companyId, saving, onClose, onSaved }: EditCompanyModalProps) {
  const { getToken } = useAuth();
  // Without a token getter there is no reader, and `send` then does nothing.
  const read = getToken && (async () => formOf(await getCompany(companyId, getToken)));
  const company = useLoad(read, [companyId, getToken]);
  // Stays undefined until the first change. Typing a value back to what it was still counts as
  // unsaved.
  const [edited, setEdited] = useState<Form>();
  const shown = company.value;
  const form = edited ?? shown;
  const { busy, error, save } = saving;

  // Before the company has loaded there is nothing to merge into, so `edited` stays undefined.
  const change = (changes: Partial<Form>) => setEdited(form && { ...form, ...changes });
  const send = () => {
    if (!form || !shown || !read) return;
    void save(async () => {
      const saved = await saveOver({
        shown,
        typed: form,
        read,
        what: 'this company',
        // The patch is worked out against `stored` and not `shown`, so a field that already has
        // the wanted value there is not sent again.
        send: (merged, stored) => patchCompany(companyId, changesIn(merged, stored), getToken),
        // Both copies move together: the merged form stays in the fields, and the stored one
        // becomes what the next save is compared with.
        show(merged, stored) {
          setEdited(merged);
          company.put(stored);
        },
      });
      onSaved(toPlatformCompany(saved));
    });
  };
  // The load error and the loading state appear only while there is no form, so neither can
  // replace what somebody has typed. "Same as billing" copies the address as it is at that moment;
  // later changes to billing do not follow.
  return (
    <FormDialog
      title="Edit company"
      error={error}
      busy={busy}
      canSave={Boolean(form?.name.trim())}
      isUnsaved={edited !== undefined}
      onClose={onClose}
      onSave={send}
    >
      {!form && company.error && <LoadFailure onRetry={company.reload}>{company.error}</LoadFailure>}
      {!form && !company.error && <LoadingState label="Loading…" />}
      {form && (
        <>
          <TextField
            ref={takeFocusFromDialog}
            label="Name"
            value={form.name}
            onChange={({ target }) => change({ name: target.value })}
          />
          <TextField
            label="Industry"
            value={form.industry}
            onChange={({ target }) => change({ industry: target.value })}
          />
          <TextField
            label="Website"
            inputMode="url"
            value={form.website}
            onChange={({ target }) => change({ website: target.value })}
          />
          <CompanyFlags type={form.type} active={form.active} isContractor={form.isContractor} onChange={change} />
          <AddressGroup title="Billing address" value={form.billing} onChange={(billing) => change({ billing })} />
          <AddressGroup
            title="Shipping address"
            aside={
              <LinkButton className="tap text-xs" onClick={() => change({ shipping: form.billing })}>
                Same as billing
              </LinkButton>
            }
            value={form.shipping}
            onChange={(shipping) => change({ shipping })}
          />
        </>
      )}
    </FormDialog>
  );
}
