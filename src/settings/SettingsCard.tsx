import { type ReactNode, useId } from 'react';
import { Surface } from '../kit/Surface';

type SettingsCardProps = {
  title: string;
  /** The text below the title. */
  detail?: ReactNode;
  /** A control at the right of the title. */
  action?: ReactNode;
  children?: ReactNode;
};

/** One titled block of a settings section. Cards that follow each other keep their distance. */
export function SettingsCard({ title, detail, action, children }: SettingsCardProps) {
  const id = useId();
  return (
    <section aria-labelledby={id} className="not-first:mt-4">
      <Surface className="space-y-4 p-4 text-sm">
        <div className="flex flex-wrap items-start justify-between gap-x-6 gap-y-3">
          <div className="min-w-0 flex-1 basis-64">
            <h2 id={id} className="font-semibold text-base text-ink">
              {title}
            </h2>
            {detail && <p className="mt-1 max-w-2xl text-ink-2 [overflow-wrap:anywhere]">{detail}</p>}
          </div>
          {action}
        </div>
        {children}
      </Surface>
    </section>
  );
}
