import { useRef, useState } from 'react';
import { Checkbox } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import type { ShowNotice } from '../../kit/pop-ups/Notice';
import { useLoad } from '../../kit/use-load';
import { useIsMounted } from '../../kit/use-saving';
import { unreadableNumber } from '../../lib/formats/typed-number';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import type { InvoiceFilters } from './invoice-filters';
import {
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

/**
 * Turns the automatic report on and off. Each change is saved at once, and nothing is disabled meanwhile: leaving the
 * field saves it, and the press that left it must still reach its button.
 */
export function ScheduleLine({ filters, getToken, busy, onToast, onError }: ScheduleLineProps) {
  const [schedule, setSchedule] = useState(NO_SCHEDULE);
  const [days, setDays] = useState<number | undefined>(NO_SCHEDULE.interval_days);
  const isMounted = useIsMounted();
  const stored = useRef(NO_SCHEDULE);
  const lastSave = useRef<Promise<void>>(Promise.resolve());
  const show = (next: ReportSchedule) => {
    setSchedule(next);
    setDays(next.interval_days);
  };
  const { loading } = useLoad(() => getReportSchedule(getToken), [getToken], {
    onLoaded(loaded) {
      stored.current = loaded;
      show(loaded);
    },
  });

  async function send(next: ReportSchedule) {
    const done = next.enabled ? `Schedule saved — every ${next.interval_days} days` : 'Automatic reports turned off';
    try {
      await saveReportSchedule(next, getToken);
      stored.current = next;
      onToast(done);
    } catch (failure) {
      if (!isMounted.current) return onToast(describeApiError(failure), 'error');
      onError(describeApiError(failure));
      // A later change stays: it is sent next, with this one in it.
      setSchedule((now) => (now === next ? stored.current : now));
    }
  }
  /** Saves go out one after the other, so that the last one stands. */
  function change(changes: Partial<ReportSchedule>) {
    const next = { ...schedule, ...changes };
    onError(null);
    show(next);
    lastSave.current = lastSave.current.then(() => send(next));
  }

  function leaveField() {
    const unreadable = unreadableNumber({ 'Days between reports': days });
    if (unreadable) return onError(unreadable);
    const interval_days = intervalOf(days);
    if (interval_days === schedule.interval_days) setDays(interval_days);
    else change({ interval_days });
  }

  return (
    <div className="flex min-h-13 shrink-0 flex-wrap items-center gap-x-2 border-line border-b px-5 py-2">
      {!loading && (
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
            onChange={setDays}
            onBlur={leaveField}
          />
          days (Priority tasks)
        </>
      )}
    </div>
  );
}
