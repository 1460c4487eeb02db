import { useWorkspace } from '../workspace';
import type { Entry } from './navigation';

/** What an entry of the navigation shows now. Each value is read alone, so that it is only drawn again when it changes. */
export function useEntry({ label, when, lit, badge, badgeLabel }: Omit<Entry, 'to' | 'Icon'>) {
  const name = useWorkspace((state) => (typeof label === 'function' ? label(state) : label));
  const waiting = useWorkspace((state) => badgeLabel?.(state) ?? '');
  return {
    isThere: useWorkspace((state) => when?.(state) ?? true),
    isLit: useWorkspace(lit),
    badge: useWorkspace((state) => badge?.(state) ?? ''),
    label: name,
    /** Where the badge alone would not be understood. */
    spoken: waiting ? `${name}, ${waiting}` : undefined,
  };
}
