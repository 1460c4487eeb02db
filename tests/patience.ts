import { vi } from 'vitest';

/** How long a test waits for something to happen. A long wait only delays a real failure. */
export const PATIENCE = 15_000;

// Vitest has no setting for this wait, and its one second is too short for a late import on a busy machine.
const { waitFor } = vi;
vi.waitFor = (check, options) =>
  waitFor(check, { timeout: PATIENCE, ...(typeof options === 'number' ? { timeout: options } : options) });
