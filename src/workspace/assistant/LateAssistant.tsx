import { type ComponentType, lazy, Suspense, useState } from 'react';
import { isArriving } from '../lists/shown';
import type { State } from '../state';
import { useWorkspace } from '../workspace';

/** A workspace without an assistant is better than none. */
const Assistant = lazy<ComponentType>(() => import('./Assistant').catch(() => ({ default: () => null })));

const isBusy = (state: State) =>
  isArriving(state, 'members') || Object.values(state.lists).some((list) => list.state === 'loading');

/** Comes once the first lists are there: until then the network is theirs. */
export function LateAssistant() {
  const isReady = !useWorkspace(isBusy);
  const [isThere, setIsThere] = useState(isReady);
  if (isReady && !isThere) setIsThere(true);
  return (
    isThere && (
      <Suspense>
        <Assistant />
      </Suspense>
    )
  );
}
