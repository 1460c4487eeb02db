import { type ReactNode, useId } from 'react';
import { ChoiceChip } from './pieces';

type ChoiceSectionProps<By extends string> = {
  title: string;
  options: Record<By, string>;
  by: By;
  onBy: (by: By) => void;
  /** Something else has been chosen that makes this one idle. */
  isIdle?: boolean;
  children: ReactNode;
};

/** One question about the destination: first how to answer it, then the answer. */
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
        {(Object.keys(options) as By[]).map((one) => (
          <ChoiceChip key={one} label={options[one]} selected={one === by} onClick={() => onBy(one)} />
        ))}
      </div>
      {children}
    </section>
  );
}

export const Hint = ({ children }: { children: ReactNode }) => <p className="text-ink-2">{children}</p>;

/** Why nothing is proposed. */
export const noMatch = (what: string, partyName: string | undefined, instead: string) =>
  `No close ${what}${partyName ? ` for “${partyName}”` : ''}. ${instead}`;
