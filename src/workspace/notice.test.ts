/*
 * Checks that a late refusal becomes an error notice only when the notice on show does not already
 * contain its reason.
 */
import { expect, it } from 'vitest';
import { tellRefusal } from '../kit/pop-ups/tell';
import { sampleWorkspace } from '../sample-ledger/sample-workspace';
import { showLateRefusals, showNotice } from './notice';
import { createWorkspace } from './workspace';

it('tells a refusal of a screen that is gone, but not twice', () => {
  const session = { user: null, me: null, getToken: null };
  const w = createWorkspace(session, new URL('https://x.co/app'), sampleWorkspace());
  const stop = showLateRefusals(w);
  showNotice(w, 'Orvik: You may not do this.', 'error');
  // The first notice already contains this reason, so its id stays 1; the next reason is new and
  // raises it to 2.
  tellRefusal('Orvik', 'You may not do this.');
  expect(w.getState().notice).toMatchObject({ id: 1 });
  tellRefusal('Record payment', 'The invoice is void.');
  expect(w.getState().notice).toMatchObject({ id: 2, tone: 'error' });
  stop();
});
