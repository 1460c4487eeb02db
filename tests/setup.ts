import { cleanup, configure } from '@testing-library/react';
import { afterEach, vi } from 'vitest';

// No workspace in a test calls the hosted realtime service.
vi.mock('../src/workspace/live/line', () => ({ openLine: () => () => {} }));

// Of a busy machine: what is missing fails all the same, only later.
configure({ asyncUtilTimeout: 5000 });
afterEach(cleanup);
