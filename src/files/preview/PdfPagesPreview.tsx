import { LinkButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { FailedState, LoadingState } from '../../kit/states';
import { PageSheet } from './PageSheet';
import { useStoredPages } from './use-stored-pages';

/** A stored PDF as a column of page images. */
export function PdfPagesPreview({ fileId, filename }: { fileId: number; filename: string }) {
  const { pages, error, retry } = useStoredPages(fileId);
  if (error && !pages[0]?.image) {
    const why = `${error} You can still download ${filename}.`;
    return <FailedState title="Preview unavailable" why={why} onRetry={retry} />;
  }
  if (pages.length === 0) return <LoadingState label="Loading preview…" />;
  return (
    <div className="mx-auto grid max-w-180 gap-4">
      {pages.map(({ index, image }) => (
        <PageSheet
          key={index}
          image={image}
          alt={`Page ${index + 1} of ${filename}`}
          placeholder={`Loading page ${index + 1}…`}
        />
      ))}
      {error && (
        <div className="sticky bottom-0 rounded-md bg-panel">
          <FormError>
            {error} <LinkButton onClick={retry}>Try again</LinkButton>
          </FormError>
        </div>
      )}
    </div>
  );
}
