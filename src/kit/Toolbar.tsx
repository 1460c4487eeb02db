import { type ComponentProps, useLayoutEffect, useRef } from 'react';

const STEPS: Record<string, (now: number, last: number) => number> = {
  ArrowRight: (now, last) => (now === last ? 0 : now + 1),
  ArrowLeft: (now, last) => (now === 0 ? last : now - 1),
  Home: () => 0,
  End: (_, last) => last,
};

const enabledIn = (bar: Element) => [...bar.querySelectorAll('button')].filter(({ disabled }) => !disabled);

/** Lets Tab stop at one button only: at `wanted`, or else where it stopped before. */
function keepOneStop(bar: Element, wanted?: Element | null) {
  const enabled = enabledIn(bar);
  const stop = wanted ?? enabled.find(({ tabIndex }) => tabIndex === 0) ?? enabled[0];
  for (const button of bar.querySelectorAll('button')) button.tabIndex = button === stop ? 0 : -1;
}

/** A row of buttons that is a single tab stop. The arrow keys move between its buttons. */
export function Toolbar(props: Omit<ComponentProps<'div'>, 'ref' | 'role' | 'onFocus' | 'onKeyDown'>) {
  const bar = useRef<HTMLDivElement>(null);
  // Buttons come, go and are disabled with each drawing.
  useLayoutEffect(() => {
    if (bar.current) keepOneStop(bar.current);
  });
  return (
    <div
      {...props}
      ref={bar}
      role="toolbar"
      onFocus={({ currentTarget, target }) => keepOneStop(currentTarget, target.closest('button'))}
      onKeyDown={(event) => {
        const buttons = enabledIn(event.currentTarget);
        const next = STEPS[event.key]?.(buttons.indexOf(event.target as HTMLButtonElement), buttons.length - 1);
        if (next === undefined) return;
        event.preventDefault();
        buttons[next]?.focus();
      }}
    />
  );
}
