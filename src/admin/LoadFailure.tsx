import type { ReactNode } from 'react';
import { LinkButton } from '../kit/Button';
import { FormError } from '../kit/fields/Field';

export const LoadFailure = ({ onRetry, children }: { onRetry: () => void; children: ReactNode }) => (
  <FormError>
    {children}{' '}
    <LinkButton className="underline" onClick={() => onRetry()}>
      Try again
    </LinkButton>
  </FormError>
);
