import { cleanup, configure } from '@testing-library/react';
import { afterEach, vi } from 'vitest';

// Keeps workspaces in tests from connecting to the hosted realtime service.
vi.mock('../src/workspace/live/line', () => ({ openLine: () => () => {} }));

// A generous timeout, for a busy machine.
configure({ asyncUtilTimeout: 5000 });
afterEach(cleanup);
