import { TickBox } from '../fields/TickBox';

type RowCheckboxProps = {
  checked: boolean;
  /** Some of many. */
  indeterminate?: boolean;
  onChange: (checked: boolean) => void;
  /** Its name, which is not shown. */
  label: string;
  disabled?: boolean;
};

/** A box in a row: selects it, or all of them from the head. */
export const RowCheckbox = ({ label, ...box }: RowCheckboxProps) => (
  // Wider than it looks, for the thumb.
  <label className="-m-3.5 inline-flex shrink-0 p-3.5 align-middle">
    <TickBox name={label} {...box} />
  </label>
);
