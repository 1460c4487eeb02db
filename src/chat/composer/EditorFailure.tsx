import { LinkButton } from '../../kit/Button';

/** Stands in the place of an editor whose code could not be fetched. */
export const EditorFailure = ({ onRetry }: { onRetry: () => void }) => (
  <p role="alert" className="px-3 py-2 text-danger text-sm">
    Couldn’t load the editor. <LinkButton onClick={onRetry}>Try again</LinkButton>
  </p>
);
