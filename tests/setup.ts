import { cleanup } from '@testing-library/react';
import { afterEach, vi } from 'vitest';

// No workspace in a test calls the hosted realtime service.
vi.mock('../src/workspace/live/line', () => ({ openLine: () => () => {} }));

afterEach(cleanup);
