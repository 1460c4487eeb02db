import type { ReactNode } from 'react';
import { LinkButton } from './Button';
import { FormError } from './fields/Field';

/** One line that says why something could not be loaded, with "Try again". */
export const LoadFailure = ({ onRetry, children }: { onRetry: () => void; children: ReactNode }) => (
  <FormError>
    {children}{' '}
    <LinkButton className="underline" onClick={() => onRetry()}>
      Try again
    </LinkButton>
  </FormError>
);
