import { type ReactNode, useEffect, useRef } from 'react';
import { focusLandmark } from '../../kit/focus';
import { ArrowLeftIcon } from '../../kit/icons';
import { innermost } from '../../kit/pop-ups/layers';

export type DetailHeaderProps = {
  backLabel: string;
  /** Without `onBack`, the record was not opened from a list: there is no back link, and the focus stays where it is. */
  onBack?: () => void;
  /** Content shown right before the title, such as a person's initials. */
  mark?: ReactNode;
  title: string;
  subtitle?: ReactNode;
  /** Content shown right after the title, such as a status pill. */
  badge?: ReactNode;
  /** The action buttons, shown at the right end. */
  children?: ReactNode;
};

export const BackButton = ({ label, onBack }: { label: string; onBack: () => void }) => (
  <button
    type="button"
    onClick={onBack}
    className="tap -ml-1.5 inline-flex h-8 shrink-0 items-center gap-1.5 rounded-md px-1.5 text-ink-2 text-sm transition-colors max-sm:self-start hover:bg-press hover:text-ink"
  >
    <ArrowLeftIcon size={16} />
    <span className="max-sm:sr-only">{label}</span>
  </button>
);

/** The header of every record page. */
export const DetailHeader = ({ backLabel, onBack, mark, title, subtitle, badge, children }: DetailHeaderProps) => (
  <header className="flex min-h-12 shrink-0 flex-wrap items-center gap-x-2.5 gap-y-1 border-line max-md:border-b max-md:bg-panel max-md:px-3 max-md:py-2">
    {onBack && (
      <>
        <BackButton label={backLabel} onBack={onBack} />
        <span aria-hidden="true" className="text-ink-3 max-sm:hidden">
          /
        </span>
      </>
    )}
    <div className="flex min-w-36 flex-1 flex-wrap items-center gap-x-2.5">
      <div className="flex min-h-8 min-w-0 items-center gap-2.5">
        {mark}
        <div className="flex min-w-0 items-center gap-x-2.5 gap-y-0.5 max-sm:flex-wrap max-sm:py-1">
          <RecordHeading title={title} takesFocus={Boolean(onBack)} />
          {badge}
        </div>
      </div>
      {subtitle && <div className="line-clamp-2 min-w-0 text-ink-2 max-sm:basis-full">{subtitle}</div>}
    </div>
    <div className="ml-auto flex min-h-8 items-center gap-2 max-sm:self-start">{children}</div>
  </header>
);

/** Takes the focus when the record opens. A page that can change to another record needs that record's id as its key. */
function RecordHeading({ title, takesFocus }: { title: string; takesFocus: boolean }) {
  const heading = useRef<HTMLHeadingElement>(null);
  const hasOpened = useRef(!takesFocus);
  useEffect(() => {
    // The effect runs again when the page returns from behind a two-step check, where the focus must stay in its field.
    if (hasOpened.current) return;
    hasOpened.current = true;
    if (heading.current && !innermost()?.modal) focusLandmark(heading.current);
  }, []);
  return (
    <h1 ref={heading} className="figures line-clamp-2 font-semibold text-lg outline-none [overflow-wrap:anywhere]">
      {title}
    </h1>
  );
}
