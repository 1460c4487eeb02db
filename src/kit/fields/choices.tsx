export type ChoiceOption<Id extends string = string> = { id: Id; label: string };

type ChoicesProps<Id extends string> = {
  options: readonly ChoiceOption<Id>[];
  value: Id | undefined;
  onChange: (id: Id) => void;
};

export const chipClass = (isOn: boolean) =>
  `h-7 shrink-0 whitespace-nowrap rounded-full border px-3 font-medium text-xs transition-colors max-md:h-8 ${
    isOn ? 'border-invert bg-invert text-on-invert' : 'border-edge bg-panel text-ink-2 hover:bg-hover hover:text-ink'
  }`;

/** Filters as a row of chips that scrolls sideways. In a form, `wraps` keeps the chosen one in sight. */
export const FilterChips = <Id extends string>({
  options,
  value,
  onChange,
  wraps,
}: ChoicesProps<Id> & { wraps?: boolean }) => (
  // The inner strip is padded for the focus ring. This wrapper keeps the strip's negative margin from undoing the
  // page's spacing.
  <div className="min-w-0">
    <div className={`no-scrollbar -m-1 flex gap-1.5 overflow-x-auto p-1 ${wraps ? 'flex-wrap' : ''}`}>
      {options.map(({ id, label }) => (
        <button
          key={id}
          type="button"
          aria-pressed={id === value}
          onClick={() => onChange(id)}
          className={chipClass(id === value)}
        >
          {label}
        </button>
      ))}
    </div>
  </div>
);

/** A strip of buttons that switches between a few views, with the chosen one raised. */
export const SegmentedControl = <Id extends string>({ options, value, onChange }: ChoicesProps<Id>) => (
  <div className="no-scrollbar inline-flex max-w-full overflow-x-auto rounded-md bg-press p-0.5">
    {options.map(({ id, label }) => (
      <button
        key={id}
        type="button"
        aria-pressed={id === value}
        onClick={() => onChange(id)}
        className={`-outline-offset-2 h-7 shrink-0 whitespace-nowrap rounded-sm px-3 font-medium text-xs transition-colors max-md:h-8 ${
          id === value ? 'bg-panel text-ink shadow-raise dark:bg-edge' : 'text-ink-2 hover:text-ink'
        }`}
      >
        {label}
      </button>
    ))}
  </div>
);
