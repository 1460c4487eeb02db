import type { ProposedInvoice } from '../../contracts/contract-draft';
import { invoiceBillWhen } from '../../contracts/fee-timing';
import { SecondaryButton } from '../../kit/Button';
import { FilterChips } from '../../kit/fields/choices';
import { DateField } from '../../kit/fields/DateField';
import { SelectField } from '../../kit/fields/SelectField';
import { PlusIcon } from '../../kit/icons';
import type { TeamMember } from '../../state/data';
import { eligibleMembers } from '../../work/members';
import { sharedBillWhenType } from '../../work/plan/payment-plan';
import { CONTRACT_SCHEDULE_OPTIONS, confirmBillLabel, scheduleTypeHelper } from '../../work/plan/plan-labels';
import { BillingPlanBlockRow } from './BillingPlanBlockRow';
import { FormSection } from './FormSection';
import {
  addPlanBlock,
  billingAt,
  billsOnCalendar,
  editBlocks,
  type PlanBlocksState,
  removeBlock,
  showBlocks,
  tickBlock,
  tickedRows,
} from './plan-blocks';

type PlanProps = { plan: PlanBlocksState; onChange: (plan: PlanBlocksState) => void; members: TeamMember[] };
type BillingPlanBlocksProps = PlanProps & {
  /** The payment terms of blocks that are added by hand. */
  terms: string;
};

const MOMENTS = [
  { value: 'start', label: 'At start' },
  { value: 'end', label: 'At end' },
  { value: 'confirm', label: confirmBillLabel() },
] as const;

/** Shows and edits how a new company will be billed. */
export const BillingPlanBlocks = ({ plan, onChange, members, terms }: BillingPlanBlocksProps) => (
  <FormSection title="Billing plan">
    <fieldset className="min-w-0">
      <legend className="mb-1.5 font-medium text-xs">Schedule type</legend>
      <FilterChips
        wraps
        options={CONTRACT_SCHEDULE_OPTIONS}
        value={plan.scheduleType}
        onChange={(type) => {
          // Pressing the chosen type again must not drop the edits.
          if (type !== plan.scheduleType) onChange(showBlocks(plan, type));
        }}
      />
      <p className="mt-2 text-ink-3 text-xs">{scheduleTypeHelper(plan.scheduleType)}</p>
    </fieldset>
    {plan.scheduleType !== 'other' && (
      <>
        <OneTimeSettings plan={plan} onChange={onChange} members={members} />
        {plan.rows.length === 0 ? (
          <p className="text-ink-2">No rows yet. Add a block, or upload a contract to extract them.</p>
        ) : (
          <ul aria-label="Blocks" className="divide-y divide-line rounded-lg border border-line bg-panel">
            {plan.rows.map((row) => (
              <BillingPlanBlockRow
                key={row.id}
                row={row}
                scheduleType={plan.scheduleType}
                isTicked={plan.tickedIds.includes(row.id)}
                onTick={(isTicked) => onChange(tickBlock(plan, row.id, isTicked))}
                onChange={(changes) =>
                  onChange(
                    editBlocks(
                      plan,
                      ({ id }) => id === row.id,
                      () => changes,
                    ),
                  )
                }
                onDelete={() => onChange(removeBlock(plan, row.id))}
              />
            ))}
          </ul>
        )}
        <div>
          <SecondaryButton onClick={() => onChange(addPlanBlock(plan, terms))}>
            <PlusIcon size={14} />
            Add block
          </SecondaryButton>
        </div>
      </>
    )}
  </FormSection>
);

const isOneTime = (row: ProposedInvoice) => !billsOnCalendar(row);

/** The settings that all blocks share, except those that are billed on a calendar day. */
function OneTimeSettings({ plan, onChange, members }: PlanProps) {
  const first = plan.rows.find(isOneTime);
  if (!first) return null;
  const candidates = eligibleMembers(members);
  const moment = sharedBillWhenType(plan.rows.map((row) => ({ label: row.label, billWhen: invoiceBillWhen(row) })));
  const date = moment === 'start' ? 'startDate' : 'endDate';
  return (
    <div className="grid grid-cols-1 gap-3 sm:auto-cols-fr sm:grid-flow-col sm:grid-cols-none">
      {candidates.length > 0 && tickedRows(plan).some(isOneTime) && (
        <SelectField
          label="Project manager"
          placeholder="Select…"
          options={candidates.map(({ id, name }) => ({ value: id, label: name }))}
          value={plan.projectManagerId}
          onChange={(projectManagerId) => onChange({ ...plan, projectManagerId })}
        />
      )}
      <SelectField
        label="Bill when"
        options={MOMENTS}
        value={moment}
        onChange={(type) => onChange(editBlocks(plan, isOneTime, (row) => billingAt(row, type)))}
      />
      {moment !== 'confirm' && (
        <DateField
          label={moment === 'start' ? 'Start date' : 'End date'}
          value={first[date] ?? ''}
          onChange={(day) => onChange(editBlocks(plan, isOneTime, () => ({ [date]: day || undefined })))}
        />
      )}
    </div>
  );
}
