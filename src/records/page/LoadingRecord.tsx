import { LoadingState } from '../../kit/states';

/** Stands in the place of a record's page while it loads. The hidden heading names the page for screen readers. */
export const LoadingRecord = ({ title, label }: { title: string; label: string }) => (
  <>
    <h1 className="sr-only">{title}</h1>
    <LoadingState label={label} />
  </>
);
