import { type ReactNode, useId } from 'react';
import { type AddressFieldsProps, CompanyAddressFields } from './CompanyAddressFields';

type AddressGroupProps = AddressFieldsProps & {
  title: string;
  /** Content shown at the right end of the title's line. */
  aside?: ReactNode;
  /** Content shown in place of the fields. */
  instead?: ReactNode;
};

/** A titled group of address fields. The title tells a company's addresses apart, since their fields share labels. */
export function AddressGroup({ title, aside, instead, ...fields }: AddressGroupProps) {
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
      {instead || <CompanyAddressFields {...fields} />}
    </div>
  );
}
