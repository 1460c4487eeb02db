import { type ComponentType, lazy, Suspense, useEffect, useState } from 'react';
import { afterFirstLists } from '../lists/after-first-lists';
import { useHandle } from '../workspace';

/** A workspace without an assistant is better than none. */
const Assistant = lazy<ComponentType>(() => import('./Assistant').catch(() => ({ default: () => null })));

/** Comes once the workspace has had its first view. */
export function LateAssistant() {
  const w = useHandle();
  const [isThere, setIsThere] = useState(false);
  useEffect(() => afterFirstLists(w, () => setIsThere(true)), [w]);
  return (
    isThere && (
      <Suspense>
        <Assistant />
      </Suspense>
    )
  );
}
