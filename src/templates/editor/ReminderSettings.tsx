import { LinkButton, SecondaryButton } from '../../kit/Button';
import { AppSelect } from '../../kit/fields/AppSelect';
import { Checkbox, fieldClass } from '../../kit/fields/Field';
import { NumberField } from '../../kit/fields/NumberField';
import { SelectField } from '../../kit/fields/SelectField';
import { type CustomReminder, knownReminderStops, type ReminderStop } from '../../state/invoice-template';
import { REMINDER_PRESET_LABELS } from '../template-rules';
import type { DraftProps } from './controls';

const SCHEDULES = [
  { value: 'gentle', label: 'Gentle' },
  { value: 'standard', label: 'Standard' },
  { value: 'persistent', label: 'Persistent' },
  { value: 'custom', label: 'Custom' },
] as const;
const TIMINGS = [
  { value: 'before_due', label: 'Before due' },
  { value: 'on_due', label: 'On due date' },
  { value: 'after_due', label: 'After due' },
] as const;
const SENDERS = [
  { value: 'invoice_sender', label: 'Same as the invoice sender' },
  { value: 'plovrin', label: "Plovrin's address" },
] as const;
const REMINDER_STOP_OPTIONS: { id: ReminderStop; label: string; hint?: string }[] = [
  { id: 'payment_confirmed', label: 'Payment is confirmed' },
  { id: 'disputed', label: 'Invoice is disputed', hint: 'Until the dispute is resolved on the invoice' },
  { id: 'promise_to_pay', label: 'Promise to pay is recorded', hint: 'Until the promised date has passed' },
];

export function ReminderSettings({ draft, onPatch }: DraftProps) {
  const stops = knownReminderStops(draft.stopRemindersOn);
  const setStop = (id: ReminderStop, isOn: boolean) =>
    onPatch({ stopRemindersOn: knownReminderStops(isOn ? [...stops, id] : stops.filter((stop) => stop !== id)) });
  return (
    <>
      <SelectField
        label="Reminder schedule"
        options={SCHEDULES}
        value={draft.reminderSchedule}
        onChange={(reminderSchedule) => onPatch({ reminderSchedule })}
      />
      {draft.reminderSchedule === 'custom' ? (
        <CustomReminders rows={draft.customReminders} onChange={(customReminders) => onPatch({ customReminders })} />
      ) : (
        <p className="text-ink-2 text-xs">{REMINDER_PRESET_LABELS.get(draft.reminderSchedule)}</p>
      )}
      <fieldset className="space-y-1">
        <legend className="font-medium text-xs">Stop reminders when</legend>
        {REMINDER_STOP_OPTIONS.map(({ id, label, hint }) => (
          <div key={id}>
            <Checkbox
              label={label}
              checked={stops.includes(id)}
              disabled={id === 'payment_confirmed'}
              onChange={(isOn) => setStop(id, isOn)}
            />
            {hint && <p className="pl-6.5 text-ink-3 text-xs">{hint}</p>}
          </div>
        ))}
      </fieldset>
      <SelectField
        label="Send reminders from"
        options={SENDERS}
        value={draft.sendRemindersFrom}
        onChange={(sendRemindersFrom) => onPatch({ sendRemindersFrom })}
      />
    </>
  );
}

function CustomReminders({ rows, onChange }: { rows: CustomReminder[]; onChange: (rows: CustomReminder[]) => void }) {
  const change = (id: string, fields: Partial<CustomReminder>) =>
    onChange(rows.map((row) => (row.id === id ? { ...row, ...fields } : row)));
  const message = 'Please pay the remaining balance.';
  const add = () => onChange([...rows, { id: `cr-${Date.now()}`, timing: 'after_due', days: 7, message }]);
  return (
    <>
      {rows.map((row, at) => (
        <fieldset
          key={row.id}
          aria-label={`Reminder ${at + 1}`}
          className="min-w-0 space-y-2 rounded-md bg-sunken p-2.5"
        >
          <div className="grid grid-cols-[minmax(0,1fr)_4rem] gap-2">
            <AppSelect
              aria-label="Timing"
              options={TIMINGS}
              value={row.timing}
              onChange={(timing) => change(row.id, { timing, ...(timing === 'on_due' && { days: 0 }) })}
            />
            <NumberField
              aria-label="Days"
              disabled={row.timing === 'on_due'}
              title={row.timing === 'on_due' ? 'On the due date, the number of days is not used' : undefined}
              value={row.timing === 'on_due' ? 0 : row.days}
              min={0}
              onChange={(days = 0) => change(row.id, { days: Math.round(days) })}
            />
          </div>
          <input
            aria-label="Reminder message"
            value={row.message}
            onChange={({ target }) => change(row.id, { message: target.value })}
            className={fieldClass}
          />
          <LinkButton className="tap text-xs" onClick={() => onChange(rows.filter((other) => other !== row))}>
            Delete row
          </LinkButton>
        </fieldset>
      ))}
      <SecondaryButton onClick={add}>Add reminder</SecondaryButton>
    </>
  );
}
