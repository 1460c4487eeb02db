import { type ReactNode, useId } from 'react';
import { formatDateTime } from '../lib/formats/dates';
import { joinParts } from '../lib/formats/names';
import type { ReviewComment, ReviewVersion } from './review-records';

type ReviewSectionProps = { title: string; detail?: string; action?: ReactNode; children: ReactNode };

/** A part of a review's column, set off from the one above by a line. */
export function ReviewSection({ title, detail, action, children }: ReviewSectionProps) {
  const id = useId();
  return (
    <section aria-labelledby={id} className="grid grid-cols-1 gap-3 border-line border-t pt-4">
      <div>
        <div className="flex min-h-6 items-center justify-between gap-3">
          <h2 id={id} className="font-semibold text-base">
            {title}
          </h2>
          {action}
        </div>
        {detail && <p className="mt-0.5 text-ink-2 text-xs">{detail}</p>}
      </div>
      {children}
    </section>
  );
}

export const ReviewComments = ({ comments, empty }: { comments: ReviewComment[]; empty: string }) =>
  comments.length === 0 ? (
    <p className="text-ink-3">{empty}</p>
  ) : (
    <ul className="grid grid-cols-1 gap-2.5">
      {comments.map(({ id, author, body }) => (
        <li key={id} className="whitespace-pre-wrap text-ink-2 [overflow-wrap:anywhere]">
          {author && (
            <>
              <b className="font-semibold text-ink">{author}</b> ·{' '}
            </>
          )}
          {body}
        </li>
      ))}
    </ul>
  );

/** When a version was made, and by whom. */
export const VersionOrigin = ({ version: { created_at, actor } }: { version: ReviewVersion }) => (
  <span className="figures block text-ink-2 text-xs [overflow-wrap:anywhere]">
    {joinParts([formatDateTime(created_at), actor?.trim()])}
  </span>
);
