/*
 * Gives the employee tabs a common heading and a common way to show a loaded list. TabRows takes
 * the state of a load and picks between a failure notice, a loading notice, the rows and the empty
 * content, while the caller passes a function that draws the rows.
 */
import type { ReactNode } from 'react';
import { LoadFailure } from '../../kit/LoadFailure';
import { LoadingState } from '../../kit/states';
import type { Load } from '../../kit/use-load';
import type { TokenGetter } from '../../lib/requests/api';
import type { Employee } from '../employee';

export type TabProps = { employee: Employee; getToken: TokenGetter };

/** A tab's heading, with its controls as children. */
export const TabHeading = ({ title, detail, children }: { title: ReactNode; detail: string; children?: ReactNode }) => (
  <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
    <div className="min-w-0 flex-1 basis-64">
      <h2 className="font-semibold text-base">{title}</h2>
      <p className="text-ink-3 text-sm [overflow-wrap:anywhere]">{detail}</p>
    </div>
    <div className="flex flex-wrap items-center gap-2">{children}</div>
  </div>
);

type TabRowsProps<Row> = {
  load: Load<Row[]>;
  loadingLabel: string;
  empty: ReactNode;
  children: (rows: Row[]) => ReactNode;
};

/** A tab's rows, or why there are none. A failed load never reads as an empty list. */
export function TabRows<Row>({ load, loadingLabel, empty, children }: TabRowsProps<Row>) {
  // Error and rows are checked separately, so when both are present the failure notice stands
  // above the rows instead of replacing them. The empty content needs a value that has arrived
  // with length 0; a missing value is not enough.
  const { value: rows, error, loading, reload } = load;
  return (
    <>
      {error && <LoadFailure onRetry={reload}>{error}</LoadFailure>}
      {!rows && loading && <LoadingState label={loadingLabel} />}
      {rows && (rows.length > 0 ? children(rows) : empty)}
    </>
  );
}
