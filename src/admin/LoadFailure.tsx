import type { ReactNode } from 'react';
import { LinkButton } from '../kit/Button';
import { FormError } from '../kit/fields/Field';

/** Ends a reason with one full stop: most of the server's reasons bring their own. */
export const withStop = (why: string) => `${why.replace(/\.$/, '')}.`;

export const LoadFailure = ({ onRetry, children }: { onRetry: () => void; children: ReactNode }) => (
  <FormError>
    {children}{' '}
    <LinkButton className="underline" onClick={() => onRetry()}>
      Try again
    </LinkButton>
  </FormError>
);
