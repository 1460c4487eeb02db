import { useInsertionEffect, useState } from 'react';
import { ConfirmModal } from '../kit/pop-ups/ConfirmModal';
import {
  type MissingVendorDocsAnswer,
  type MissingVendorDocsRequest,
  missingVendorDocsPrompt,
  missingVendorDocsQuestion,
} from './vendor-compliance';

type Ask = { id: number; request: MissingVendorDocsRequest; answer: (answer: MissingVendorDocsAnswer) => void };

const STOP = { continue: false };

/** Registers the asker, and returns the function that removes it. A question left open is answered with "stop". */
function takeQuestions(show: (ask: Ask) => void) {
  let last: Ask | undefined;
  missingVendorDocsPrompt.current = (request) =>
    new Promise((answer) => {
      last?.answer(STOP);
      last = { id: (last?.id ?? 0) + 1, request, answer };
      show(last);
    });
  return () => {
    missingVendorDocsPrompt.current = null;
    last?.answer(STOP);
  };
}

/** Shows the question of `confirmVendorCompliance`. Mount it once per page. */
export function MissingVendorDocsHost() {
  const [ask, setAsk] = useState<Ask | null>(null);
  // An ordinary effect also ends when the page is only hidden, which would cancel the open question.
  useInsertionEffect(() => takeQuestions(setAsk), []);
  if (!ask) return null;
  const settle = (answer: MissingVendorDocsAnswer) => {
    ask.answer(answer);
    setAsk(null);
  };
  return <Question key={ask.id} request={ask.request} answer={settle} />;
}

function Question({ request, answer }: Omit<Ask, 'id'>) {
  const [skipW9, setSkipW9] = useState(false);
  return (
    <ConfirmModal
      {...missingVendorDocsQuestion(request)}
      checkboxLabel={request.includesW9 ? "Don't warn about W-9 for this vendor again" : undefined}
      checkboxChecked={skipW9}
      onCheckbox={setSkipW9}
      onConfirm={() => answer(request.includesW9 ? { continue: true, skipW9 } : { continue: true })}
      onCancel={() => answer(STOP)}
    />
  );
}
