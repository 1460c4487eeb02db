import type { ReactNode } from 'react';
import { CheckIcon } from '../../kit/icons';

type FeatureTableProps<Value> = {
  label: string;
  columns: readonly string[];
  rows: readonly { feature: string; values: readonly Value[] }[];
  cell: (value: Value, column: number) => ReactNode;
  accentsFirstColumn?: boolean;
  /** The class of the width below which the table scrolls sideways. */
  minWidth: string;
};

export function FeatureTable<Value>(props: FeatureTableProps<Value>) {
  const { label, columns, rows, cell, accentsFirstColumn, minWidth } = props;
  return (
    <section
      aria-label={label}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: a box that scrolls must be reachable by keyboard.
      tabIndex={0}
      className="relative overflow-x-auto rounded-lg border border-line bg-panel"
    >
      <table className={`w-full table-fixed text-center text-base ${minWidth}`}>
        <thead>
          <tr className="h-12 *:font-semibold">
            <th scope="col" className="sticky left-0 w-1/3 bg-panel px-4 text-left text-ink-3 sm:px-5">
              Feature
            </th>
            {columns.map((name, at) => (
              <th key={name} scope="col" className={accentsFirstColumn && at === 0 ? 'text-accent-ink' : 'text-ink'}>
                {name}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map(({ feature, values }) => (
            <tr key={feature} className="h-12 border-line border-t">
              <th scope="row" className="sticky left-0 bg-panel px-4 py-2 text-left font-medium text-ink sm:px-5">
                {feature}
              </th>
              {values.map((value, at) => (
                <td key={columns[at]} className="text-ink-2">
                  {cell(value, at)}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </section>
  );
}

export const IncludedMark = ({ isFilled = false }: { isFilled?: boolean }) => (
  <span
    className={`mx-auto grid size-6 place-items-center rounded-full ${isFilled ? 'bg-accent text-on-accent' : 'bg-accent-soft text-accent-ink'}`}
  >
    <CheckIcon size={14} strokeWidth={2.5} aria-label="Included" />
  </span>
);
