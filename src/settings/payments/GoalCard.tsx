/*
 * Holds the building blocks of the Stripe payment settings: a card with title, status and actions,
 * a question to confirm a removal, and an input for a one-time code. None of them keeps state.
 * Values come in as props and clicks or typing go out through callbacks, so the caller decides
 * when a question appears and when a code is complete.
 */
import type { ReactNode } from 'react';
import { DangerButton, SecondaryButton } from '../../kit/Button';
import { TextField } from '../../kit/fields/Field';
import { StatusPill } from '../../kit/StatusPill';
import { Surface } from '../../kit/Surface';
import type { Pill } from './payment-labels';

const StripeMark = () => (
  <svg role="img" width={36} height={36} viewBox="0 0 36 36" className="shrink-0">
    <title>Stripe</title>
    <rect width={36} height={36} rx={8} fill="#635bff" />
    <path
      d="M23 12.6c-3.5-1.7-9-1.7-9 1.9 0 4 8.5 2.6 8.5 6.9 0 3.7-6 3.7-9.8 1.7"
      fill="none"
      stroke="#fff"
      strokeWidth={3.6}
    />
  </svg>
);

/**
 * Without `pill` or `actions` their place is left out, so a caller can pass the result of a
 * condition such as `status && add`.
 */
type GoalCardProps = { title: string; pill?: Pill; detail: string; actions?: ReactNode; children: ReactNode };

/** The card of one connection to Stripe. */
export const GoalCard = ({ title, pill, detail, actions, children }: GoalCardProps) => (
  <Surface className="space-y-4 p-4 text-sm">
    <div className="flex flex-wrap items-start gap-3">
      <StripeMark />
      <div className="min-w-0 flex-1 basis-56">
        <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
          <h2 className="font-semibold text-base text-ink">{title}</h2>
          {pill && <StatusPill tone={pill.tone}>{pill.label}</StatusPill>}
        </div>
        <p className="mt-0.5 text-ink-2">{detail}</p>
      </div>
      {actions && <div className="flex gap-2">{actions}</div>}
    </div>
    {children}
  </Surface>
);

type RemovalQuestionProps = { text: string; label: string; busy: boolean; onRemove: () => void; onCancel: () => void };

/**
 * Focus starts on Cancel, so pressing Enter by reflex removes nothing. `busy` blocks the removal
 * but leaves Cancel usable.
 */
export const RemovalQuestion = ({ text, label, busy, onRemove, onCancel }: RemovalQuestionProps) => (
  <div className="flex flex-wrap items-center justify-end gap-2 rounded-md bg-sunken px-3 py-2.5">
    <p role="alert" className="min-w-0 flex-1 basis-64 text-ink">
      {text}
    </p>
    <SecondaryButton autoFocus onClick={onCancel}>
      Cancel
    </SecondaryButton>
    <DangerButton className="max-w-full" disabled={busy} onClick={onRemove}>
      <span className="truncate">{label}</span>
    </DangerButton>
  </div>
);

/**
 * The code stays a text, since 012345 as a number would lose its leading zero. `inputMode` merely
 * suggests a digit keyboard, so other characters can arrive and the caller has to check the code.
 */
export const CodeField = ({ code, onCode }: { code: string; onCode: (code: string) => void }) => (
  <TextField
    label="Code"
    autoFocus
    inputMode="numeric"
    autoComplete="one-time-code"
    placeholder="••••••"
    className="figures tracking-widest"
    value={code}
    onChange={({ target }) => onCode(target.value)}
  />
);

export const OPENING_STRIPE = 'Opening Stripe…';
