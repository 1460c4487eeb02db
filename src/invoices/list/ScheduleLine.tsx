import { useRef, useState } from 'react';
import { LinkButton } from '../../kit/Button';
import { Checkbox } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import type { ShowNotice } from '../../kit/pop-ups/Notice';
import { useLoad } from '../../kit/use-load';
import { useIsMounted } from '../../kit/use-saving';
import { unreadableNumber } from '../../lib/formats/typed-number';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { saveOver } from '../../lib/requests/same-record';
import type { InvoiceFilters } from './invoice-filters';
import {
  countedInvoices,
  getReportSchedule,
  intervalOf,
  NO_SCHEDULE,
  type ReportSchedule,
  saveReportSchedule,
  scheduledFilters,
} from './report-api';

type ScheduleLineProps = {
  filters: InvoiceFilters;
  getToken: TokenGetter;
  busy: boolean;
  onToast: ShowNotice;
  onError: (why: string | null) => void;
};

const savedText = ({ enabled, interval_days }: ReportSchedule) =>
  enabled ? `Schedule saved — every ${interval_days} days` : 'Automatic reports turned off';

/**
 * Turns the automatic report on and off. Each change is saved at once, and nothing is disabled meanwhile: leaving the
 * field saves it, and the press that left it must still reach its button.
 */
export function ScheduleLine({ filters, getToken, busy, onToast, onError }: ScheduleLineProps) {
  const [schedule, setSchedule] = useState(NO_SCHEDULE);
  const [days, setDays] = useState<number | undefined>(NO_SCHEDULE.interval_days);
  const isMounted = useIsMounted();
  /** The schedule as the server had it last, and the changes that it has yet to get. */
  const stored = useRef(NO_SCHEDULE);
  const waiting = useRef<Partial<ReportSchedule>[]>([]);
  const lastSave = useRef<Promise<void>>(Promise.resolve());
  /**
   * Whether Enter was pressed since the last typing. Leaving the field then doesn't save again, or it would replace what
   * a colleague has changed right after the person was told of it.
   */
  const isEntered = useRef(false);
  const load = useLoad(() => getReportSchedule(getToken), [getToken], {
    onLoaded(loaded) {
      stored.current = loaded;
      setSchedule(loaded);
      setDays(loaded.interval_days);
    },
  });

  async function send(changes: Partial<ReportSchedule>) {
    const shown = stored.current;
    let now = shown;
    try {
      now = await saveOver({
        shown,
        typed: { ...shown, ...changes },
        read: () => getReportSchedule(getToken),
        send: (merged) => saveReportSchedule(merged, getToken),
        show(_, theirs) {
          stored.current = theirs;
        },
        what: 'this schedule',
      });
      stored.current = now;
      onToast(savedText(now));
    } catch (failure) {
      if (!isMounted.current) return onToast(describeApiError(failure), 'error');
      onError(describeApiError(failure));
    }
    waiting.current.shift();
    setSchedule(Object.assign({}, now, ...waiting.current));
    // What is typed meanwhile stays in the field, and so does an interval that could not be saved.
    setDays((typed) => (typed === shown.interval_days ? now.interval_days : typed));
  }
  /** Saves go out one after the other, so that the last one stands. */
  function change(changes: Partial<ReportSchedule>) {
    onError(null);
    setSchedule({ ...schedule, ...changes });
    waiting.current.push(changes);
    lastSave.current = lastSave.current.then(() => send(changes));
  }

  function saveDays() {
    const unreadable = unreadableNumber({ 'Days between reports': days });
    if (unreadable) return onError(unreadable);
    const interval_days = intervalOf(days);
    setDays(interval_days);
    if (interval_days !== schedule.interval_days) change({ interval_days });
  }
  function typeDays(typed: number | undefined) {
    isEntered.current = false;
    setDays(typed);
  }
  function enterDays() {
    isEntered.current = true;
    saveDays();
  }
  function leaveField() {
    if (!isEntered.current) saveDays();
    isEntered.current = false;
  }

  return (
    <div className="flex min-h-13 shrink-0 flex-wrap items-center gap-x-2 border-line border-b px-5 py-2">
      {load.error && (
        <p className="text-ink-2">
          The automatic report could not be read. <LinkButton onClick={load.reload}>Try again</LinkButton>
        </p>
      )}
      {!load.loading && !load.error && (
        <>
          <Checkbox
            label="Automatic report every"
            checked={schedule.enabled}
            disabled={busy}
            onChange={(enabled) => change(enabled ? { enabled, filters: scheduledFilters(filters) } : { enabled })}
          />
          <NumberField
            aria-label="Days between reports"
            inputMode="numeric"
            className="w-16"
            value={days}
            disabled={busy || !schedule.enabled}
            onChange={typeDays}
            onKeyDown={({ key, repeat }) => key === 'Enter' && !repeat && enterDays()}
            onBlur={leaveField}
          />
          days (Priority tasks){' '}
          <span className="text-ink-3">
            {countedInvoices(schedule.enabled ? schedule.filters : scheduledFilters(filters))}
          </span>
        </>
      )}
    </div>
  );
}
