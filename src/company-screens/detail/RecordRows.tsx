/*
 * Draws a company's records as a list of buttons, or a message when there are no rows to draw. The
 * caller's `draw` turns a record into the texts of one row, and `RecordRow` lays them out, so the
 * list itself needs nothing from a record but its `id`. That `id` is both the React key and what
 * `onOpen` receives.
 */
import type { ReactNode } from 'react';
import { type PillTone, StatusPill } from '../../kit/StatusPill';
import { FailedState, LoadingState } from '../../kit/states';
import type { Listed } from './company-records';

type RowContent = {
  title: string;
  detail: string;
  amount?: string;
  status?: string;
  tone?: PillTone;
  /** A control that stands after the row's own button. */
  action?: ReactNode;
};

type RecordRowsProps<Row> = {
  /** What the rows are, in lower case, such as "invoices". */
  noun: string;
  list: Listed<Row>;
  empty: string;
  draw: (row: Row) => RowContent;
  /**
   * Without it, the button of each row is disabled, and the rows can only be read.
   */
  onOpen?: (id: string) => void;
};

/** A company's projects, invoices or bills: one button a record. */
export function RecordRows<Row extends { id: string }>({ noun, list, empty, draw, onOpen }: RecordRowsProps<Row>) {
  const { rows, status } = list;
  // Rows are tested before the status: a list that reloads or fails with 3 rows loaded still shows
  // those 3. The messages below are reached with zero rows only.
  if (rows.length > 0) {
    return (
      <ul aria-label={noun} className="divide-y divide-line">
        {rows.map((row) => (
          <RecordRow key={row.id} {...draw(row)} onOpen={onOpen && (() => onOpen(row.id))} />
        ))}
      </ul>
    );
  }
  if (status === 'loading') return <LoadingState label={`Loading ${noun}…`} />;
  // An empty list proves nothing until it is ready, so `empty` must not show during a load or
  // after a failure.
  if (status === 'ready') return <p className="p-4 text-ink-3">{empty}</p>;
  // Both strings are ruled out by now, which narrows `status` to the object that holds `failed`
  // and `onRetry`.
  return (
    <div className="p-4">
      <FailedState title={`The ${noun} could not be loaded`} why={status.failed} onRetry={status.onRetry} />
    </div>
  );
}

/**
 * `action` is a sibling of the button and not its child, as a button may not contain other
 * controls. A press on it therefore doesn't open the record.
 */
const RecordRow = ({ title, detail, amount, status, tone, action, onOpen }: RowContent & { onOpen?: () => void }) => (
  <li className="flex flex-wrap items-center">
    <button
      type="button"
      disabled={!onOpen}
      onClick={onOpen}
      className="figures -outline-offset-2 flex min-h-13 min-w-0 flex-1 items-center gap-3 px-4 py-1.5 text-left transition-colors enabled:hover:bg-hover"
    >
      <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">
        <span className="line-clamp-2 font-medium">{title}</span>
        <span className="line-clamp-2 text-ink-2 text-xs">{detail}</span>
      </span>
      <span className="flex items-center gap-x-3 max-sm:flex-col max-sm:items-end">
        <span className="font-medium">{amount}</span>
        {status && (
          <span className={`flex justify-end ${action ? '' : 'sm:min-w-30'}`}>
            <StatusPill tone={tone}>{status}</StatusPill>
          </span>
        )}
      </span>
    </button>
    {action}
  </li>
);
