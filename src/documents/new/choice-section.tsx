import { type ReactNode, useId } from 'react';
import { LinkButton } from '../../kit/Button';
import { isolate } from '../../lib/formats/names';

type ChoiceSectionProps<By extends string> = {
  title: string;
  /** The ways that are offered, with their labels. */
  options: Partial<Record<By, string>>;
  by: By;
  onBy: (by: By) => void;
  /** Whether another choice has made this section irrelevant. */
  isIdle?: boolean;
  children: ReactNode;
};

/** One question about the destination: chips for the way to answer it, then the controls for that way. */
export function ChoiceSection<By extends string>({
  title,
  options,
  by,
  onBy,
  isIdle = false,
  children,
}: ChoiceSectionProps<By>) {
  const id = useId();
  return (
    <section aria-labelledby={id} inert={isIdle} className={`p-4 transition-opacity ${isIdle ? 'opacity-45' : ''}`}>
      <h3 id={id} className="font-semibold">
        {title}
      </h3>
      <div className="my-2.5 flex flex-wrap gap-1.5">
        {(Object.entries(options) as [By, string][]).map(([one, label]) => (
          <ChoiceChip key={one} label={label} selected={one === by} onClick={() => onBy(one)} />
        ))}
      </div>
      {children}
    </section>
  );
}

export const Hint = ({ children }: { children: ReactNode }) => <p className="text-ink-2">{children}</p>;

/** Stands in place of a list that could not be loaded. "No close match" would then invite a duplicate. */
export const NotLoaded = ({ what, onRetry }: { what: string; onRetry: () => void }) => (
  <Hint>
    Your {what} could not be loaded.{' '}
    <LinkButton onClick={onRetry} className="tap">
      Try again
    </LinkButton>
  </Hint>
);

/** The text shown when no record matches the party's name. */
export const noMatch = (what: string, partyName: string | undefined, instead: string) =>
  `No close ${what}${partyName ? ` for “${isolate(partyName)}”` : ''}. ${instead}`;

type ChoiceChipProps = { label: string; detail?: string; badge?: string; selected: boolean; onClick: () => void };

export const ChoiceChip = ({ label, detail, badge, selected, onClick }: ChoiceChipProps) => (
  <button
    type="button"
    aria-pressed={selected}
    onClick={onClick}
    className={`border text-left font-medium transition-colors ${detail ? 'rounded-lg px-3 py-2' : 'h-7 rounded-full px-3 text-xs max-md:h-9'} ${
      selected ? 'border-invert bg-invert text-on-invert' : 'border-edge bg-panel hover:bg-hover'
    }`}
  >
    {label} {badge && <span className={`caps ml-1 ${selected ? '' : 'text-accent-ink'}`}>{badge}</span>}
    {detail && (
      <span className={`block font-normal text-xs ${selected ? 'text-on-invert' : 'text-ink-2'}`}>{detail}</span>
    )}
  </button>
);
