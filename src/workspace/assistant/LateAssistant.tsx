import { type ComponentType, lazy, Suspense, useEffect, useState } from 'react';
import { afterFirstLists } from '../lists/after-first-lists';
import { useHandle } from '../workspace';

/** If the assistant's code fails to load, the workspace runs without it. */
const Assistant = lazy<ComponentType>(() => import('./Assistant').catch(() => ({ default: () => null })));

/** Loads the assistant after the workspace's first lists have arrived. */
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
