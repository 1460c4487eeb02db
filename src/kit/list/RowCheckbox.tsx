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
  // The padding enlarges the touch target without moving anything.
  <label className="-m-3.5 inline-flex shrink-0 p-3.5 align-middle">
    <TickBox name={label} {...box} />
  </label>
);
