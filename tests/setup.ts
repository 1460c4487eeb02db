import { cleanup, configure } from '@testing-library/react';
import { afterEach, vi } from 'vitest';
import { PATIENCE } from './patience';

// Keeps workspaces in tests from connecting to the hosted realtime service.
vi.mock('../src/workspace/live/connection', () => ({ openConnection: () => () => {} }));

configure({ asyncUtilTimeout: PATIENCE });
afterEach(cleanup);

// The simulated browser has no message box of its own.
window.alert ??= () => {};
