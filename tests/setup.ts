import { cleanup, configure } from '@testing-library/react';
import { afterEach, vi } from 'vitest';
import { PATIENCE } from './patience';

// Keeps workspaces in tests from connecting to the hosted realtime service.
vi.mock('../src/workspace/live/connection', () => ({ openConnection: () => () => {} }));

configure({ asyncUtilTimeout: PATIENCE });
afterEach(cleanup);

// The test window loads no scripts, such as the office editor's, and would print each refusal as an error.
const printError = console.error;
console.error = (...said: unknown[]) => {
  if (!String(said[0]).includes('JavaScript file loading is disabled')) printError(...said);
};
