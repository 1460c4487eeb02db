import { type ReactNode, useId } from 'react';
import type { Address } from '../../state/company';
import { CompanyAddressFields } from './CompanyAddressFields';

type AddressGroupProps = {
  title: string;
  /** Beside the title. */
  aside?: ReactNode;
  value: Address;
  onChange: (address: Address) => void;
};

/** One of a company's addresses under its name: the fields of all are called the same. */
export function AddressGroup({ title, aside, ...fields }: AddressGroupProps) {
  const id = useId();
  return (
    // biome-ignore lint/a11y/useSemanticElements: a legend can't share its line with a button.
    <div role="group" aria-labelledby={id} className="border-line border-t pt-4">
      <div className="mb-3 flex items-center justify-between gap-3">
        <h3 id={id} className="font-semibold">
          {title}
        </h3>
        {aside}
      </div>
      <CompanyAddressFields {...fields} />
    </div>
  );
}
