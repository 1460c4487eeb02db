/*
 * Lays out payment accounts as a table with three columns: the table part gives the header and
 * widths, and the row part fills in one account. Children go straight into the `tbody`, so
 * anything placed between the rows must be a `tr` as well, with a `colSpan` of 3 to reach the full
 * width.
 */
import type { ReactNode } from 'react';
import { StatusPill } from '../../kit/StatusPill';
import type { Pill } from './payment-labels';

/**
 * On phones the header is hidden from sight only, so screen readers still get the column names.
 */
export const AccountsTable = ({ children }: { children: ReactNode }) => (
  <table className="w-full text-left">
    <thead className="caps text-ink-3 max-sm:sr-only">
      <tr className="*:pb-2">
        <th scope="col">Account</th>
        <th scope="col" className="w-36">
          Status
        </th>
        <th scope="col" className="w-40 text-right">
          Actions
        </th>
      </tr>
    </thead>
    <tbody>{children}</tbody>
  </table>
);

/**
 * The texts in `warnings` also serve as React keys, so they must differ within one row.
 */
type AccountRowProps = {
  name: ReactNode;
  /** What Stripe still asks for, one line each. */
  warnings: string[];
  pill: Pill;
  actions: ReactNode;
};

/** On phones the name takes a line of its own, above the status and the actions. */
export const AccountRow = ({ name, warnings, pill, actions }: AccountRowProps) => (
  <tr className="items-center justify-between gap-2 border-line border-t max-sm:flex max-sm:flex-wrap max-sm:py-3 sm:*:py-3">
    <td className="[overflow-wrap:anywhere] max-sm:w-full sm:pr-4">
      <div className="flex items-center gap-2 font-medium text-ink">{name}</div>
      {warnings.map((text) => (
        <p key={text} className="mt-1 text-warning text-xs">
          {text}
        </p>
      ))}
    </td>
    <td>
      <StatusPill tone={pill.tone}>{pill.label}</StatusPill>
    </td>
    <td>{actions}</td>
  </tr>
);
