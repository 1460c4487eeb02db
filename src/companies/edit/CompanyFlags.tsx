/*
 * Shows the two settings as checkboxes and keeps no state of its own.
 */
import { Checkbox } from '../../kit/fields/Field';
import type { CompanyType } from '../../state/company';
import { isVendor } from '../company-rules';

/**
 * Both flags are required, even for a customer, for whom the contractor box is not shown.
 */
type Flags = { active: boolean; isContractor: boolean };

/**
 * `onChange` gets only the flag that changed, such as `{ active: false }`, so the caller has to
 * merge it into its own form.
 */
type CompanyFlagsProps = Flags & { type: CompanyType; onChange: (flags: Partial<Flags>) => void };

/** The company form's "active" and "contractor" settings. */
export const CompanyFlags = ({ type, active, isContractor, onChange }: CompanyFlagsProps) => (
  <div className="grid gap-3">
    <div>
      <Checkbox label="Active" checked={active} onChange={(next) => onChange({ active: next })} />
      <p className="pl-6.5 text-ink-3 text-xs">
        Inactive clients and vendors stay in the list, but their tasks leave the dashboard.
      </p>
    </div>
    {isVendor({ type }) && (
      <div>
        <Checkbox label="Contractor" checked={isContractor} onChange={(next) => onChange({ isContractor: next })} />
        <p className="pl-6.5 text-ink-3 text-xs">
          Only contractors use the vendor document checklist and 1099 tracking.
        </p>
      </div>
    )}
  </div>
);
