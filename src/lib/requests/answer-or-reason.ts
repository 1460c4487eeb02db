import { describeApiError } from './api-error';

/** Resolves to the answer of a step, or to why it failed: a reason to put inside a sentence, without a full stop. */
export const answerOrReason = <Answer>(step: Promise<Answer>): Promise<{ answer?: Answer; error?: string }> =>
  step.then(
    (answer) => ({ answer }),
    (failure) => ({ error: describeApiError(failure).replace(/\.$/, '') }),
  );
