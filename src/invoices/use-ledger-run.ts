import { useRef, useState } from 'react';
import { unreadableNumber } from '../lib/formats/typed-number';
import { wait } from '../lib/wait';
import type { TypedAmounts } from '../sample-ledger/drawers/SimulatedDrawer';
import type { ActionResult } from '../state/updates';

/** A simulated action takes this long, so that it feels like a request. */
const DELAY_MS = 350;

function attempt(action: () => ActionResult): ActionResult | { ok: false; message: string } {
  try {
    return action();
  } catch (failure) {
    return { ok: false, message: (failure instanceof Error && failure.message) || 'Something went wrong.' };
  }
}

/** Runs actions of the simulated ledger one at a time. A pending action also completes after its panel has closed. */
export function useLedgerRun(onDone: (result: ActionResult) => void) {
  const [state, setState] = useState<{ busy: boolean; error: string | null }>({ busy: false, error: null });
  // A second action would start from the same data as the pending one, and would overwrite its result.
  const isPending = useRef(false);
  async function onRun(action: () => ActionResult, amounts: TypedAmounts = {}) {
    if (isPending.current) return;
    const unreadable = unreadableNumber(amounts);
    if (unreadable) return setState({ busy: false, error: unreadable });
    isPending.current = true;
    setState({ busy: true, error: null });
    await wait(DELAY_MS);
    const result = attempt(action);
    isPending.current = false;
    setState({ busy: false, error: result.ok ? null : result.message });
    if (result.ok) onDone(result);
  }
  return { ...state, onRun };
}
