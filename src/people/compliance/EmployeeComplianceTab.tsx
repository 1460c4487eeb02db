/*
 * Shows the compliance checklist for an employee's work state and lets those who may manage
 * employees change that state. The heading, the dropdown and the checklist all follow from one
 * normalized code. A new choice is sent to the server, and the answer goes to the parent through
 * `onChanged`; the tab changes only once the parent passes the updated employee back.
 */
import { AppSelect } from '../../kit/fields/AppSelect';
import { FormError } from '../../kit/fields/Field';
import { Surface } from '../../kit/Surface';
import { useSaving } from '../../kit/use-saving';
import { TabHeading, type TabProps } from '../detail/tab-parts';
import type { Employee } from '../employee';
import { patchEmployee } from '../employee-api';
import { COMPLIANCE_CATEGORY_LABELS, complianceChecklist } from './checklist';
import { US_STATES, usStateName } from './states';

type ComplianceProps = TabProps & { canManage: boolean; onChanged: (employee: Employee) => void };

export function EmployeeComplianceTab({ employee, getToken, canManage, onChanged }: ComplianceProps) {
  const { busy, error, save } = useSaving();
  // Trimmed and in upper case, so a stored “ ny ” is looked up as “NY”. Blank text leaves an empty
  // code, which counts as no state.
  const code = employee.work_state.trim().toUpperCase();
  // Continues the words “Federal requirements” in the heading, hence the leading space in one case
  // and the full stop in the other.
  const scope = code
    ? ` plus ${usStateName(code)} employer obligations for this work location.`
    : '. Set a work state to see that state’s full checklist.';
  return (
    <>
      <TabHeading
        title="Compliance"
        detail={`Federal requirements${scope} Links open official agency pages — not legal advice.`}
      >
        {canManage ? (
          <AppSelect
            aria-label="Work state"
            className="w-48"
            placeholder="Select work state"
            value={code}
            options={US_STATES}
            disabled={busy}
            onChange={(work_state) => save(() => patchEmployee(employee.id, { work_state }, getToken).then(onChanged))}
          />
        ) : (
          <span className="text-ink-2 text-sm">{usStateName(code)}</span>
        )}
      </TabHeading>
      <FormError>{error}</FormError>
      <Surface>
        <ul aria-label="Compliance checklist" className="divide-y divide-line text-sm">
          {complianceChecklist(code).map(({ id, category, title, detail, referenceUrl, referenceLabel }) => (
            <li key={id} className="flex flex-wrap items-center gap-x-6 gap-y-1 px-4 py-3">
              <div className="min-w-0 flex-1 basis-72">
                <p className="caps text-ink-3">{COMPLIANCE_CATEGORY_LABELS[category]}</p>
                <p className="font-medium">{title}</p>
                <p className="text-ink-2">{detail}</p>
              </div>
              <a
                href={referenceUrl}
                target="_blank"
                rel="noopener noreferrer"
                className="tap font-medium text-accent-ink hover:underline"
              >
                {referenceLabel} →
              </a>
            </li>
          ))}
        </ul>
      </Surface>
    </>
  );
}
