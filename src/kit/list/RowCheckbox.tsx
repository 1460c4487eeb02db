import { TickBox } from '../fields/TickBox';

type RowCheckboxProps = {
  checked: boolean;
  indeterminate?: boolean;
  onChange: (checked: boolean) => void;
  /** The accessible name, which is not shown. */
  label: string;
  disabled?: boolean;
};

/** The checkbox that selects a row or, in the table header, all rows. */
export const RowCheckbox = ({ label, ...box }: RowCheckboxProps) => (
  // The label is wider than the box, so that a thumb can hit it.
  // biome-ignore lint/a11y/useKeyWithClickEvents: it only keeps a press from the row, which would open its record.
  <label onClick={(event) => event.stopPropagation()} className="-m-3.5 inline-flex shrink-0 p-3.5 align-middle">
    <TickBox name={label} {...box} />
  </label>
);
