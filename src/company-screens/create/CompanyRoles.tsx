import { Checkbox } from '../../kit/fields/Field';
import { SelectField } from '../../kit/fields/SelectField';
import { CheckIcon } from '../../kit/icons';
import { LoadFailure } from '../../kit/LoadFailure';
import type { Load } from '../../kit/use-load';
import { isVendorRole, type TeamRole } from '../../team/role-api';
import { loginRoleOptions } from '../select-options';
import { type FormProps, withRoleFlipped } from './company-form';
import { FormSection } from './FormSection';

type CompanyRolesProps = FormProps & {
  /** With `loginRoles`, the vendor can be given a login. */
  loginRoles?: Load<TeamRole[]>;
  onRefuse: (message: string) => void;
};

const ROLES = [
  { role: 'customer', label: 'Client' },
  { role: 'supplier', label: 'Vendor' },
] as const;

/** Chooses whether the company is a client, a vendor or both. */
export function CompanyRoles({ form, onChange, loginRoles, onRefuse }: CompanyRolesProps) {
  const flip = (role: 'customer' | 'supplier') => {
    const flipped = withRoleFlipped(form, role);
    if (flipped) onChange(flipped);
    else onRefuse('Choose Client, Vendor, or both.');
  };
  return (
    <FormSection
      title="Company type"
      detail="Select every role that applies — a company can be both a client and a vendor."
    >
      <div className="flex flex-wrap items-start gap-x-6 gap-y-3">
        <div className="flex gap-2">
          {ROLES.map(({ role, label }) => {
            const isOn = form.type === role || form.type === 'both';
            return (
              <button
                key={role}
                type="button"
                aria-pressed={isOn}
                onClick={() => flip(role)}
                className="flex h-8 w-24 items-center justify-center gap-1.5 rounded-md border border-field bg-panel font-medium text-ink-2 transition-colors hover:bg-hover aria-pressed:border-accent aria-pressed:bg-accent-soft aria-pressed:text-accent-ink"
              >
                {isOn && <CheckIcon size={14} />}
                {label}
              </button>
            );
          })}
        </div>
        {loginRoles && <VendorLogin form={form} onChange={onChange} roles={loginRoles} />}
      </div>
    </FormSection>
  );
}

function VendorLogin({ form, onChange, roles }: FormProps & { roles: Load<TeamRole[]> }) {
  const { value: offered = [], error, reload } = roles;
  const chosen = offered.find(({ id }) => String(id) === form.inviteRoleId);
  return (
    <div className="grid min-w-0 flex-1 basis-56 gap-2 pt-1">
      <Checkbox
        label="Also give them a Plovrin login"
        checked={form.inviteLogin}
        onChange={(inviteLogin) => onChange({ inviteLogin })}
      />
      {form.inviteLogin && (
        <>
          <SelectField
            label="Login role"
            placeholder="Select…"
            options={loginRoleOptions(offered)}
            value={form.inviteRoleId}
            onChange={(inviteRoleId) => onChange({ inviteRoleId })}
          />
          {chosen && (
            <p className="text-ink-3 text-xs">
              {isVendorRole(chosen)
                ? 'Vendor portal — own bills and expenses only.'
                : 'Full teammate access for that role.'}
            </p>
          )}
          {error && <LoadFailure onRetry={reload}>The roles could not be loaded.</LoadFailure>}
        </>
      )}
    </div>
  );
}
