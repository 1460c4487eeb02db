/** The questions that the assistant suggests in a section of the workspace. */
export function suggestedPrompts(section: string, openWork?: string): string[] {
  // Without open work, "orders" has no entry in SUGGESTED either, so it falls through to ANYWHERE.
  if (section === 'orders' && openWork) {
    return [
      `What is blocking ${openWork}?`,
      'What should we do next?',
      'Draft an update for the customer',
      'Summarize risks on this order',
    ];
  }
  // Both sides are shared module arrays, returned without a copy: a caller that sorted or changed
  // one would change it for later calls too.
  return SUGGESTED[section] ?? ANYWHERE;
}

const ANYWHERE = ['What needs my attention today?', 'Where are we blocked?', 'What can Plovrin handle for me?'];
const SUGGESTED: Record<string, string[]> = {
  money: ["Why hasn't the customer paid yet?", 'Which expenses need review?', 'What should we collect this week?'],
  companies: [
    'Summarize everything happening with this account.',
    'Which bills are still unpaid for this vendor?',
    'What should we pitch next?',
  ],
  people: [
    'Who still has open onboarding tasks?',
    'Which leave requests need a decision?',
    'Summarize headcount by status',
  ],
  settings: ['Which workspace capabilities should we enable?', 'Who should own overdue receivables?'],
};

/** The assistant's fixed answers. The first row with a word that occurs in the question is used. */
const ANSWERS: { words: string[]; answer: (context: string) => string }[] = [
  {
    words: ['paid', 'invoice', 'overdue'],
    answer: () =>
      'INV-293 is 8 days overdue. Orvik usually pays after the first reminder — send one today, then escalate in 5 days if there’s no reply.',
  },
  {
    words: ['margin', 'approve', 'approval'],
    // "approve" also catches "approves", as in "Who approves this?", while "approval" needs its
    // own entry because it lacks the final "e".
    answer: () =>
      'Check Today → Actions for anything waiting on you. Default chains are set under Team; creators can add extra approvers when they submit.',
  },
  {
    words: ['block', 'next'],
    answer: (context) =>
      `On ${context}: the clearest next move is the primary action on your Today feed — clear exceptions before starting new work.`,
  },
  {
    words: ['summar'],
    answer: (context) =>
      `${context}: open work is active, one overdue invoice needs a reminder, and Zidod Ovazurarorez has alternatives ready for the welcome kit.`,
  },
  {
    words: [''],
    // A question that fits no earlier row, such as "Hello", ends here, so this row has to stay
    // last. New rows go above it.
    answer: (context) =>
      `Based on ${context}, I’d focus on the highest-severity item first, approve anything Plovrin already drafted, and keep customer-facing updates short.`,
  },
];

/**
 * Walks ANSWERS from the top and calls only the chosen row's function with `context`. "What should
 * we pitch next?" misses the first two rows and stops at "next" in the third.
 */
export function cannedAssistantReply(question: string, context: string): string {
  // The words in ANSWERS are in lower case, so a new one must be too, or it would not match.
  const asked = question.toLowerCase();
  // Matching is by substring, not by whole word: "unpaid" contains "paid" and so gets the invoice
  // answer.
  return ANSWERS.find(({ words }) => words.some((word) => asked.includes(word)))?.answer(context) ?? '';
}
