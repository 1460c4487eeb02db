import type { ProposedInvoice } from '../../contracts/contract-draft';
import { paymentPlanFromProposedInvoices } from '../../contracts/proposed-plan';
import { SecondaryButton } from '../../kit/Button';
import { FilterChips } from '../../kit/fields/choices';
import { DateField } from '../../kit/fields/DateField';
import { SelectField } from '../../kit/fields/SelectField';
import { PlusIcon } from '../../kit/icons';
import type { TeamMember } from '../../state/data';
import { eligibleMembers } from '../../work/members';
import { CONTRACT_SCHEDULE_OPTIONS, confirmBillLabel, scheduleTypeHelper } from '../../work/plan/plan-labels';
import { BillingPlanBlockRow } from './BillingPlanBlockRow';
import { FormSection } from './FormSection';
import {
  addPlanBlock,
  billingAt,
  billsOnCalendar,
  editBlocks,
  followsPlan,
  isDated,
  momentOf,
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
  currency: string;
};

const MOMENTS = [
  { value: 'start', label: 'At start' },
  { value: 'end', label: 'At end' },
  { value: 'confirm', label: confirmBillLabel() },
] as const;

/** Shows and edits how a new company will be billed. */
export function BillingPlanBlocks({ plan, onChange, members, terms, currency }: BillingPlanBlocksProps) {
  const ticked = tickedRows(plan);
  const { items } = paymentPlanFromProposedInvoices(ticked);
  return (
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
                  currency={currency}
                  item={items[ticked.indexOf(row)]}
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
}

/** The settings that blocks share, except for those that are billed on a calendar day or by the hour. */
function OneTimeSettings({ plan, onChange, members }: PlanProps) {
  const ticked = tickedRows(plan);
  const moment = momentOf(plan);
  const date = moment === 'start' ? 'startDate' : 'endDate';
  const takesDate = (row: ProposedInvoice) => followsPlan(row) && !(moment === 'end' && isDated(row));
  const first = moment === 'confirm' ? undefined : ticked.find(takesDate);
  const candidates = eligibleMembers(members);
  return (
    <div className="grid grid-cols-1 gap-3 empty:hidden sm:auto-cols-fr sm:grid-flow-col sm:grid-cols-none">
      {candidates.length > 0 && !ticked.every(billsOnCalendar) && (
        <SelectField
          label="Project manager"
          placeholder="Select…"
          options={candidates.map(({ id, name }) => ({ value: id, label: name }))}
          value={plan.projectManagerId}
          onChange={(projectManagerId) => onChange({ ...plan, projectManagerId })}
        />
      )}
      {ticked.some(followsPlan) && (
        <SelectField
          label="Bill when"
          options={MOMENTS}
          value={moment}
          onChange={(type) => onChange(editBlocks(plan, followsPlan, (row) => billingAt(row, type)))}
        />
      )}
      {first && (
        <DateField
          label={moment === 'start' ? 'Start date' : 'End date'}
          value={first[date] ?? ''}
          onChange={(day) => onChange(editBlocks(plan, takesDate, () => ({ [date]: day || undefined })))}
        />
      )}
    </div>
  );
}
