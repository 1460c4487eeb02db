import { use, useRef, useState } from 'react';
import { AuthContext } from '../../auth/AuthProvider';
import { DangerButton, LinkButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { focusLandmark, isFocusLost } from '../../kit/focus';
import { StatusPill } from '../../kit/StatusPill';
import { useLoad } from '../../kit/use-load';
import { type Saving, useSaving } from '../../kit/use-saving';
import { useTyped } from '../../kit/use-typed';
import { useUnseenWrites } from '../../kit/use-unseen-writes';
import { isApiConfigured } from '../../lib/build-settings';
import { useToday } from '../../lib/formats/now';
import type { TokenGetter } from '../../lib/requests/api';
import { asShown } from '../../lib/requests/same-record';
import type { TeamMember } from '../../state/data';
import { isLiveId, liveId, liveNumber } from '../../state/ids';
import type { PlatformInvoice } from '../../state/invoice';
import { hasLeft } from '../../state/sharing';
import type { PlatformWork } from '../../state/work';
import { eligibleMembers } from '../members';
import { hasPaymentSchedule } from '../plan/payment-plan';
import { confirmBillLabel } from '../plan/plan-labels';
import { approverNameOf } from '../work-facts';
import {
  type BillingEvent,
  type BillingSchedule,
  getBillingSchedule,
  resumeRecurringFee,
  stopBillingSchedule,
  stopRecurringFee,
} from './billing-api';
import { billingConfirmationMessage, isConfirmed, isFeeEnded, isFeeOff, scheduleSummary } from './billing-texts';
import { ConfirmPlanForm } from './ConfirmPlanForm';
import { choicesIn, confirmPlan, type PlanChoices, presetMemberId, readPlan, seenOfPlan } from './confirm-plan';
import { FeeControl } from './FeeControl';
import { ScheduleView } from './ScheduleView';
import { WorkInvoices } from './WorkMoneyLists';

type BillingPlanAndInvoicesProps = {
  work: PlatformWork;
  /** Whether the person may change projects, and so confirm a plan. */
  canConfirm: boolean;
  /** Whether the person may also stop a plan, and turn its fees off and on. */
  canChangeInvoices: boolean;
  currency?: string;
  teamMembers?: TeamMember[];
  invoices: PlatformInvoice[];
  /** What to say of the invoices while they are loading, have failed to load, or may not be seen. */
  unknownInvoices?: string;
  onOpenInvoice?: (id: string) => void;
  /** Called after every change of the schedule, because invoices may have come with it, and for a plan out of date. */
  onActivated?: () => void;
  onToast?: (message: string) => void;
};

/**
 * Confirms a work's payment plan, follows its invoices, and stops and resumes its billing. Below it stand the invoices
 * that belong to no payment of the plan. Without a plan, these are all of them.
 */
export function BillingPlanAndInvoices(props: BillingPlanAndInvoicesProps) {
  const { getToken, me } = use(AuthContext) ?? {};
  const { id, value, payment } = props.work;
  // A changed plan gets a fresh panel, which must still say why the plan was not confirmed.
  const saving = useSaving();
  const allInvoices = (
    <WorkInvoices invoices={props.invoices} unknown={props.unknownInvoices} onOpen={props.onOpenInvoice} />
  );
  if (!isApiConfigured || !getToken || !isLiveId(id)) return allInvoices;
  if (payment?.kind === 'recurring') {
    return (
      <>
        <div className="p-4">
          <h3 className="font-semibold text-base">Payment schedule</h3>
          <p className="mt-1 text-ink-2 text-xs">
            Recurring plans stay on the payment tab. Milestone plans create draft invoices.
          </p>
        </div>
        {allInvoices}
      </>
    );
  }
  const size = payment?.kind === 'items' ? payment.items.length : payment?.milestones.length;
  const planKey = [id, value, payment?.kind, size].join(':');
  return (
    <Panel key={planKey} {...props} planKey={planKey} saving={saving} getToken={getToken} viewerId={me?.user.id} />
  );
}

const stoppedMessage = ({ status }: BillingSchedule) =>
  status === 'stopped'
    ? 'Billing is stopped. No further invoices will be created.'
    : 'Recurring billing is off. No further recurring invoices will be created.';

const invitation = ({ payment }: PlatformWork) =>
  payment?.kind === 'items'
    ? 'Each fee keeps its own amount. With no approver, a recurring invoice is issued and emailed on its billing day. Turn on approval to keep a draft for someone to approve.'
    : 'Set an estimated date per milestone and who to follow up with, then confirm the plan.';

type PanelProps = BillingPlanAndInvoicesProps & {
  /** Differs between plans with other payments. */
  planKey: string;
  saving: Saving;
  getToken: TokenGetter;
  viewerId?: number;
};

/** What the person is asked to confirm: to stop the whole plan, or to turn one recurring fee off or on. */
type Question = { about: 'plan' } | { about: 'fee'; feeId: number };

function Panel(props: PanelProps) {
  const { work, currency, teamMembers = [], invoices, unknownInvoices, onOpenInvoice, getToken, viewerId } = props;
  const workId = liveNumber(work.id);
  const today = useToday();
  const heading = useRef<HTMLHeadingElement>(null);
  const [chosen, setChosen] = useState<Partial<PlanChoices>>({});
  /**
   * The estimated dates that the person has entered, by the position of their milestone. The browser never asks about
   * them: once the plan has changed, they could no longer be sent or taken back.
   */
  const [dates, setDates] = useTyped<Record<number, string | undefined>>(
    `dates of plan ${props.planKey}`,
    {},
    () => false,
  );
  const choose = (changes: Partial<PlanChoices>) => setChosen((now) => ({ ...now, ...changes }));
  const [question, setQuestion] = useState<Question | null>(null);
  const { busy, error, save } = props.saving;
  const load = useLoad(() => getBillingSchedule(workId, getToken), [workId, getToken], {
    onLoaded: (loaded) => loaded && choose(choicesIn(loaded)),
  });
  useUnseenWrites(load.reload);

  // A reload keeps the schedule on screen, so a changed invoice does not make the panel flicker.
  const invoiceKey = invoices
    .map(({ id, status }) => `${id}:${status}`)
    .sort()
    .join('|');
  const [loadedFor, setLoadedFor] = useState(invoiceKey);
  if (loadedFor !== invoiceKey) {
    setLoadedFor(invoiceKey);
    load.reload();
  }

  const schedule = load.value;
  if (!schedule && !hasPaymentSchedule(work.payment)) {
    return <WorkInvoices invoices={invoices} unknown={unknownInvoices} onOpen={onOpenInvoice} />;
  }
  const billed = schedule?.events.map(({ invoice_id }) => invoice_id && liveId(invoice_id)) ?? [];
  // While the schedule is read, nobody knows which invoices it will list. If it can't be read, it lists none.
  const isScheduleAwaited = schedule === undefined && !load.error;
  const otherInvoices = isScheduleAwaited ? [] : invoices.filter(({ id }) => !billed.includes(id));
  const confirmed = schedule && isConfirmed(schedule) ? schedule : null;
  const members = eligibleMembers(teamMembers);
  const approverLabelOf = (invoice?: PlatformInvoice) => confirmBillLabel(approverNameOf(work, members, invoice));
  const milestones = work.payment?.kind === 'milestone' ? work.payment.milestones : [];
  const choices: PlanChoices = {
    managerId: presetMemberId(work, members),
    approverId: presetMemberId(work, members),
    asksForApproval: Boolean(work.askForApproval),
    ...chosen,
    milestones: milestones.map((milestone, at) =>
      at in dates ? { ...milestone, forecastDate: dates[at] } : milestone,
    ),
  };

  const changeBilling = (send: () => Promise<BillingSchedule>, messageOf: (answer: BillingSchedule) => string) =>
    save(async () => {
      const answer = await send();
      load.put(answer);
      setQuestion(null);
      props.onToast?.(messageOf(answer));
      props.onActivated?.();
      // The pressed button has lost the focus by being disabled.
      if (heading.current && isFocusLost()) focusLandmark(heading.current);
    });
  const confirm = () =>
    changeBilling(async () => {
      await asShown({
        shown: { work, schedule },
        read: () => readPlan(workId, getToken),
        sees: seenOfPlan,
        show: (now) => {
          load.put(now.schedule ?? null);
          props.onActivated?.();
        },
        what: 'This billing plan',
      });
      const answer = await confirmPlan(work, choices, getToken).catch((failure) => {
        // The dates may be saved already, and would look like a colleague's change at the next press.
        props.onActivated?.();
        throw failure;
      });
      setDates({});
      return answer;
    }, billingConfirmationMessage);
  const turnOn = (fee: BillingEvent, newEnd?: string) =>
    changeBilling(
      () => resumeRecurringFee(workId, fee.id, getToken, newEnd),
      () => 'That recurring fee is on. The next invoice is created on its billing day.',
    );
  const turnOff = (fee: BillingEvent) =>
    changeBilling(
      () => stopRecurringFee(workId, fee.id, getToken),
      () => 'That recurring fee is off. No further invoices will be created for it.',
    );

  const explanation = () => {
    if (schedule === undefined) return load.loading && 'Loading the payment schedule…';
    if (confirmed) return scheduleSummary(confirmed);
    return props.canConfirm
      ? invitation(work)
      : 'An administrator, or a colleague who manages projects, can confirm this plan.';
  };

  return (
    <>
      <section aria-label="Payment schedule" className="grid grid-cols-1 gap-3 p-4 [overflow-wrap:anywhere]">
        <div>
          <div className="flex min-h-6 items-center gap-3">
            <h3 ref={heading} className="mr-auto font-semibold text-base outline-none">
              Payment schedule
            </h3>
            {confirmed?.status === 'active' && (
              <>
                {props.canChangeInvoices && (
                  <LinkButton
                    className="tap min-h-6 text-xs"
                    disabled={busy}
                    onClick={() => setQuestion({ about: 'plan' })}
                  >
                    Stop billing
                  </LinkButton>
                )}
                <StatusPill tone="success">Active</StatusPill>
              </>
            )}
            {confirmed?.status === 'stopped' && <StatusPill>Stopped</StatusPill>}
          </div>
          <p className="mt-1 max-w-prose text-ink-2 text-xs empty:hidden">{explanation()}</p>
        </div>
        <FormError>{error ?? load.error}</FormError>
        {load.error && (
          <SecondaryButton className="justify-self-start" onClick={load.reload}>
            Try again
          </SecondaryButton>
        )}
        {question?.about === 'plan' && (
          <fieldset aria-label="Stop billing" className="grid gap-3 rounded-md bg-sunken p-3">
            <p role="alert">
              Stop this plan, including the recurring fee. No further invoices are created. Drafts already created stay,
              and invoices already sent stay.
            </p>
            <div className="flex justify-end gap-2">
              <SecondaryButton disabled={busy} onClick={() => setQuestion(null)}>
                Cancel
              </SecondaryButton>
              <DangerButton
                busy={busy}
                onClick={() => changeBilling(() => stopBillingSchedule(workId, getToken), stoppedMessage)}
              >
                {busy ? 'Stopping…' : 'Stop billing'}
              </DangerButton>
            </div>
          </fieldset>
        )}
        {confirmed ? (
          <ScheduleView
            invoices={invoices}
            viewerId={viewerId}
            approverLabelOf={approverLabelOf}
            today={today}
            hasConfirmerLeft={hasLeft(teamMembers, String(confirmed.confirmer_user_id))}
            schedule={confirmed}
            currency={currency}
            onOpenInvoice={onOpenInvoice}
            feeControl={(fee) =>
              props.canChangeInvoices && (
                <FeeControl
                  today={today}
                  busy={busy}
                  isOff={isFeeOff(fee, confirmed, today)}
                  isEnded={isFeeEnded(fee, today)}
                  isOpen={question?.about === 'fee' && question.feeId === fee.id}
                  onOpen={(isOpen) => setQuestion(isOpen ? { about: 'fee', feeId: fee.id } : null)}
                  onTurn={(newEnd) => (isFeeOff(fee, confirmed, today) ? turnOn(fee, newEnd) : turnOff(fee))}
                />
              )
            }
          />
        ) : (
          schedule !== undefined && (
            <ConfirmPlanForm
              work={work}
              members={members}
              viewerId={viewerId}
              choices={choices}
              busy={busy}
              currency={currency}
              approverLabel={approverLabelOf()}
              onChoices={choose}
              onDate={(at, day) => setDates((now) => ({ ...now, [at]: day || undefined }))}
              onConfirm={props.canConfirm ? confirm : undefined}
            />
          )
        )}
      </section>
      {otherInvoices.length > 0 && (
        <WorkInvoices
          title={schedule === undefined ? 'Invoices' : 'Other invoices'}
          invoices={otherInvoices}
          unknown={unknownInvoices}
          onOpen={onOpenInvoice}
        />
      )}
    </>
  );
}
