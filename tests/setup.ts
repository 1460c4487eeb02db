import { cleanup, configure } from '@testing-library/react';
import { afterEach, vi } from 'vitest';
import { explainFailure, searchError } from './explain-failure';
import { PATIENCE } from './patience';

// Keeps workspaces in tests from connecting to the hosted realtime service.
vi.mock('../src/workspace/live/connection', () => ({ openConnection: () => () => {} }));

configure({ asyncUtilTimeout: PATIENCE, getElementError: searchError });
afterEach((context) => {
  explainFailure(context);
  cleanup();
});

// The simulated browser has no message box of its own.
window.alert ??= () => {};

// A screen may ask for something when its test is over and its server gone. The simulated browser would then try port
// 3000 of this machine.
window.fetch = () => Promise.reject(new TypeError('Failed to fetch'));
