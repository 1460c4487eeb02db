import { prettyDOM } from '@testing-library/react';
import type { TestContext } from 'vitest';
import { refusals } from '../stand-in/refusals.ts';

const refused = new Set<string>();
refusals.tell = (refusal) => refused.add(refusal);

/** Adds to a failed test's error what the stand-in has refused, and what the screen says. */
export function explainFailure({ task }: TestContext) {
  const error = task.result?.errors?.[0];
  if (error) {
    if (refused.size > 0) error.message += `\n\nThe stand-in refused:\n${[...refused].join('\n')}`;
    // biome-ignore lint/performance/useDomNodeTextContent: it breaks lines where the screen does.
    error.message += `\n\nThe screen says:\n${document.body.innerText}\n`;
  }
  refused.clear();
}

/** The error of a search on the screen. The library's own brings 200 lines of HTML, and makes them at each new try. */
export function searchError(message: string | null, element: Element) {
  const error = new Error(message ?? (prettyDOM(element) || ''));
  error.name = 'TestingLibraryElementError';
  // Without this function in the stack, the report points at the test's line.
  Error.captureStackTrace(error, searchError);
  return error;
}
