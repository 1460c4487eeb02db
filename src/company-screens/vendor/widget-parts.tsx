import { LinkButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';

/** Stands in the place of a widget's content that could not be loaded. */
export const LoadFailure = ({ why, onRetry }: { why: string; onRetry: () => void }) => (
  <FormError>
    {why} <LinkButton onClick={onRetry}>Try again</LinkButton>
  </FormError>
);

/** A link that the person has to pass on by hand. One click selects all of it. */
export const LinkToPassOn = ({ link }: { link: string }) => (
  <p className="select-all break-all rounded-md bg-sunken px-3 py-2 text-xs">{link}</p>
);

export const SavedMark = () => (
  <p role="status" className="text-success text-xs">
    Saved
  </p>
);
