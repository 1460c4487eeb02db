import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { ApiError } from '../../lib/requests/api-error';
import { holds } from '../../lib/requests/holds';
import { apiChange } from '../../lib/requests/writes';
import { type Sparse, withDefaults } from '../../lib/sparse';
import type { BillWhen } from '../../state/payment-plan';

/** One payment of a confirmed plan. It drafts, issues and tracks its own invoice. */
export type BillingEvent = {
  id: number;
  label: string;
  percent: number | null;
  trigger_type: string;
  forecast_date: string | null;
  /** Whether the estimated date is "pending" or "approved". */
  schedule_approval_status: string | null;
  invoice_id: number | null;
  invoice_status: string | null;
  /** The recurring fee is turned off. */
  billing_off: boolean;
  bill_when: BillWhen['type'];
  bill_on: string | null;
  day_of_month: number | null;
  recurrence_end: string | null;
  /** Set on an event that is one dated occurrence of a recurring fee. */
  occurrence_date: string | null;
  amount_cents: number;
};

export type BillingSchedule = {
  /** Any status but "active" and "stopped" means that the plan is not confirmed yet. */
  status: string;
  ask_for_approval: boolean;
  /** A milestone waits until the invoices of all earlier events are paid. */
  pay_before_progress: boolean;
  project_manager_user_id: number | null;
  project_manager_name?: string | null;
  confirmer_user_id: number | null;
  confirmer_name?: string | null;
  events: BillingEvent[];
};

type ActivateBody = Partial<
  Pick<BillingSchedule, 'project_manager_user_id' | 'ask_for_approval' | 'confirmer_user_id'>
>;

type ApiBillingSchedule = Omit<BillingSchedule, 'events'> & {
  events?: Sparse<BillingEvent, 'label' | 'trigger_type'>[] | null;
};
const scheduleFromApi = ({ events, ...schedule }: ApiBillingSchedule): BillingSchedule => ({
  ...schedule,
  events: (events ?? []).map((event) => withDefaults(event, NO_WORDS)),
});
const NO_WORDS = { label: '', trigger_type: '' };

const scheduleOf = (workId: number) => `/works/${workId}/billing-schedule`;

/** Gives null for a work that has no schedule. */
export async function getBillingSchedule(workId: number, getToken: TokenGetter) {
  const schedule = await apiGet<ApiBillingSchedule | null | undefined>(scheduleOf(workId), getToken);
  return schedule ? scheduleFromApi(schedule) : null;
}

type BillingChange = {
  workId: number;
  /** The end of the address: "stop", or "events/7/stop" for one recurring fee. */
  action: string;
  body: object;
  /** Whether the schedule shows this very change. */
  isDone: (now: BillingSchedule) => boolean;
  /** Whether the schedule shows a similar change. */
  isLike?: (now: BillingSchedule) => boolean;
};

async function changeBilling({ workId, action, body, isDone, isLike }: BillingChange, getToken: TokenGetter) {
  async function read() {
    const schedule = await getBillingSchedule(workId, getToken);
    if (!schedule) throw new ApiError(404, 'This work has no payment schedule.');
    return schedule;
  }
  const path = `${scheduleOf(workId)}/${action}`;
  return scheduleFromApi(await apiChange<BillingSchedule>('POST', path, body, getToken, { read, isDone, isLike }));
}

/** The server fills in the people who are not chosen. */
export function activateBillingSchedule(workId: number, getToken: TokenGetter, body: ActivateBody = {}) {
  const chosen = Object.fromEntries(Object.entries(body).filter(([, value]) => value !== null));
  return changeBilling(
    {
      workId,
      action: 'activate',
      body,
      isDone: (now) => holds(now, chosen),
      isLike: ({ status }) => status === 'active',
    },
    getToken,
  );
}

export const stopBillingSchedule = (workId: number, getToken: TokenGetter) =>
  changeBilling({ workId, action: 'stop', body: {}, isDone: ({ status }) => status === 'stopped' }, getToken);

export const stopRecurringFee = (workId: number, eventId: number, getToken: TokenGetter) =>
  changeBilling(
    {
      workId,
      action: `events/${eventId}/stop`,
      body: {},
      isDone: ({ events }) => events.some(({ id, billing_off }) => id === eventId && billing_off),
    },
    getToken,
  );

export function resumeRecurringFee(workId: number, eventId: number, getToken: TokenGetter, newEnd?: string) {
  const isOn = ({ id, billing_off, recurrence_end }: BillingEvent) =>
    id === eventId && !billing_off && (!newEnd || recurrence_end === newEnd);
  return changeBilling(
    {
      workId,
      action: `events/${eventId}/resume`,
      body: newEnd ? { recurrence_end: newEnd } : {},
      isDone: ({ status, events }) => status === 'active' && events.some(isOn),
    },
    getToken,
  );
}
