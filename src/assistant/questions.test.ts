/*
 * Checks the canned assistant by plain string comparison. One table sends questions through the
 * answer rows and compares only how the reply starts; the other looks at the first suggested
 * prompt of a section.
 */
import { expect, it } from 'vitest';
import { cannedAssistantReply, suggestedPrompts } from './questions';

// Row order decides here: "SUMMARIZE overdue invoices" contains both "overdue" and "summar", and
// gets the invoice answer because that row comes first.
it.each([
  ["Why hasn't the customer paid yet?", 'INV-293 is 8 days overdue'],
  ['Which bills are still unpaid for this vendor?', 'INV-293 is 8 days overdue'],
  ['SUMMARIZE overdue invoices', 'INV-293 is 8 days overdue'],
  ['Who approves this?', 'Check Today → Actions'],
  ['Where are we blocked?', 'On Orvik Gifts: the clearest next move'],
  ['Summarize headcount by status', 'Orvik Gifts: open work is active'],
  ['Hello', 'Based on Orvik Gifts, I’d focus'],
])('answers "%s" by the first words that fit', (question, start) => {
  expect(cannedAssistantReply(question, 'Orvik Gifts').startsWith(start)).toBe(true);
});

it.each([
  ['orders', 'Orvik Gifts', 'What is blocking Orvik Gifts?'],
  ['orders', undefined, 'What needs my attention today?'],
  ['money', 'Orvik Gifts', "Why hasn't the customer paid yet?"],
  ['home', undefined, 'What needs my attention today?'],
])('suggests questions for %s with %s open', (section, work, first) => {
  expect(suggestedPrompts(section, work)[0]).toBe(first);
});
