/*
 * Loads a vendor's monthly reminder and lets a manager change its day or switch it on and off. The
 * outer component handles loading and failure, and mounts the form only once there is a schedule.
 * The form keeps the server's last known values apart from the unsaved edits, and on saving sends
 * only those edits over a freshly read schedule, so that a colleague's change to the other setting
 * survives.
 */
import { useId, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { getVendorBillSchedule, saveVendorBillSchedule, type VendorBillSchedule } from '../../companies/vendor-api';
import { SecondaryButton } from '../../kit/Button';
import { AppSelect } from '../../kit/fields/AppSelect';
import { Checkbox, FormError } from '../../kit/fields/Field';
import { LoadFailure } from '../../kit/LoadFailure';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { formatDate } from '../../lib/formats/dates';
import { DAY_OPTIONS } from '../select-options';
import { SavedMark } from './widget-parts';

type ScheduleProps = { companyId: number; canManage: boolean };

/** The monthly reminder that asks a vendor for a bill. */
export function VendorMonthlyBillSchedule({ companyId, canManage }: ScheduleProps) {
  const { getToken } = useAuth();
  const load = useLoad(getToken && (() => getVendorBillSchedule(companyId, getToken)), [companyId, getToken]);
  return (
    <section aria-label="Monthly bill" className="grid grid-cols-[minmax(0,1fr)] content-start gap-1.5">
      <h3 className="font-medium text-ink-2 text-xs">Monthly bill</h3>
      {load.value ? (
        <ScheduleForm companyId={companyId} canManage={canManage} loaded={load.value} />
      ) : load.error ? (
        <LoadFailure onRetry={load.reload}>{load.error}</LoadFailure>
      ) : (
        <p className="flex h-9 items-center text-ink-3">Loading…</p>
      )}
    </section>
  );
}

function ScheduleForm({ companyId, canManage, loaded }: ScheduleProps & { loaded: VendorBillSchedule }) {
  const { getToken } = useAuth();
  const dayId = useId();
  // `loaded` is only the starting value. From then on the answers to this form's own saves replace
  // it.
  const [stored, setStored] = useState(loaded);
  const [edits, setEdits] = useState<Partial<VendorBillSchedule>>({});
  const [isSaved, setSaved] = useState(false);
  const { busy, error, save } = useSaving({ onDone: () => setSaved(true) });
  const controls = useKeptFocus<HTMLDivElement>(busy);
  // Edits win over stored values: day 5 stored and day 15 edited shows 15, while `active` still
  // comes from the store.
  const { active, day_of_month, last_sent_on } = { ...stored, ...edits };

  // Any new edit takes away the "Saved" mark, which would no longer be true.
  function edit(changes: typeof edits) {
    setEdits({ ...edits, ...changes });
    setSaved(false);
  }
  const send = (changes: typeof edits) =>
    save(async () => {
      if (!getToken) return;
      setSaved(false);
      // A colleague may have changed the other setting meanwhile.
      const now = await getVendorBillSchedule(companyId, getToken);
      // The changes come last and so win. With `{ active: false, day_of_month: 5 }` on the server
      // and `{ day_of_month: 15 }` edited, the body is `{ active: false, day_of_month: 15 }`. A
      // missing or zero day becomes 1, which is also what the select shows.
      const body = { active: now.active, day_of_month: now.day_of_month || 1, ...changes };
      setStored(await saveVendorBillSchedule(companyId, body, getToken));
      // Reached only after a successful save. A failure keeps the edits, so "Save" can send them
      // again.
      setEdits({});
    });

  return (
    <>
      <div ref={controls} className="flex flex-wrap items-center gap-2">
        <Checkbox
          label="Ask every month"
          checked={active}
          disabled={!canManage || busy}
          onChange={(isActive) => {
            edit({ active: isActive });
            // Switching off saves at once, because "Save" disappears when the reminder is
            // inactive; switching on waits for the button. `edits` here is still the value from
            // before the line above, so `active: false` has to be added by hand. A day chosen but
            // not yet saved goes along.
            if (!isActive) void send({ ...edits, active: false });
          }}
        />
        <label htmlFor={dayId} className="ml-1 text-ink-2">
          Day
        </label>
        <AppSelect
          id={dayId}
          className="w-18"
          options={DAY_OPTIONS}
          value={`${day_of_month || 1}`}
          disabled={!canManage || busy || !active}
          onChange={(day) => edit({ day_of_month: Number(day) })}
        />
        {/* After a failed switch-off the reminder is still on, so "Save" stays to send that again. */}
        {canManage && (active || error) && (
          <SecondaryButton className="h-9" busy={busy} onClick={() => send(edits)}>
            Save
          </SecondaryButton>
        )}
      </div>
      {last_sent_on && <p className="text-ink-3 text-xs">Last reminder {formatDate(last_sent_on)}</p>}
      {isSaved && <SavedMark />}
      <FormError>{error}</FormError>
    </>
  );
}
