import { type ReactNode, useId } from 'react';

type FormSectionProps = {
  title: string;
  detail?: string;
  /** Content shown at the right end of the title's line. */
  aside?: ReactNode;
  children: ReactNode;
};

/** A titled group of the new-company form. The title tells apart the fields that share a label. */
export function FormSection({ title, detail, aside, children }: FormSectionProps) {
  const id = useId();
  return (
    // biome-ignore lint/a11y/useSemanticElements: a legend can't share its line with a control.
    <div role="group" aria-labelledby={id} className="grid grid-cols-1 gap-3 py-4">
      <div>
        <div className="flex items-center justify-between gap-3">
          <h3 id={id} className="font-semibold text-base">
            {title}
          </h3>
          {aside}
        </div>
        {detail && <p className="mt-0.5 text-ink-3 text-xs">{detail}</p>}
      </div>
      {children}
    </div>
  );
}
