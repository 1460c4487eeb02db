import { afterEach, expect, it, vi } from 'vitest';
import { loadScript, SCRIPT_PATIENCE } from './load-script';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('a script that fails, brings nothing or takes too long is loaded anew at the next try', async () => {
  vi.useFakeTimers();
  const added: HTMLScriptElement[] = [];
  vi.spyOn(document.head, 'append').mockImplementation((script) => void added.push(script as HTMLScriptElement));
  let hasCome = false;
  const load = () => loadScript({ address: 'https://x.co/a.js', isHere: () => hasCome, failure: 'It did not load' });
  for (const trouble of [
    () => added.at(-1)?.onerror?.('error'),
    () => added.at(-1)?.onload?.(new Event('load')),
    () => vi.advanceTimersByTime(SCRIPT_PATIENCE),
  ]) {
    const failing = expect(load()).rejects.toThrow('It did not load');
    trouble();
    await failing;
  }
  hasCome = true;
  const both = Promise.all([load(), load()]);
  added.at(-1)?.onload?.(new Event('load'));
  await both;
  expect(added).toHaveLength(4);
});
