import { useWorkspace } from '../workspace';
import type { Entry } from './navigation';

/** The current display values of a navigation entry. Each has its own selector, to avoid needless renders. */
export function useEntry({ label, when, lit, badge, badgeLabel }: Omit<Entry, 'to' | 'Icon'>) {
  const name = useWorkspace((state) => (typeof label === 'function' ? label(state) : label));
  const waiting = useWorkspace((state) => badgeLabel?.(state) ?? '');
  return {
    isThere: useWorkspace((state) => when?.(state) ?? true),
    isLit: useWorkspace(lit),
    badge: useWorkspace((state) => badge?.(state) ?? ''),
    label: name,
    /** The accessible name, for an entry whose badge needs explaining. */
    spoken: waiting ? `${name}, ${waiting}` : undefined,
  };
}
