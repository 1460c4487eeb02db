import { expect, it } from 'vitest';
import { TEST_ORIGIN } from '../../../tests/session';
import { sampleWorkspace } from '../../sample-ledger/sample-workspace';
import { createWorkspace } from '../workspace';
import { askAssistant, closeAssistant, openAssistant } from './ask';

it('keeps the conversation until the drawer is opened with a question', () => {
  const w = createWorkspace({ user: null, me: null, getToken: null }, new URL(`${TEST_ORIGIN}/app`), sampleWorkspace());
  const texts = () => w.getState().assistant.messages.map(({ text }) => text);
  openAssistant(w, 'Money');
  askAssistant(w, 'Hello');
  closeAssistant(w);
  openAssistant(w, 'Orvik Gifts');
  expect(texts()).toEqual(['Hello', expect.stringContaining('Based on Money')]);
  openAssistant(w, 'Orvik Gifts', 'What next?');
  expect(texts()).toEqual(['What next?', expect.stringContaining('On Orvik Gifts')]);
});
