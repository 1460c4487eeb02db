/*
 * Runs a real Vite build, kept in memory, of a single component to see whether the compiler's
 * refusal reaches the caller as a failed build.
 */
import { build } from 'vite';
import { expect, it } from 'vitest';
import { cachedReactCompiler } from './react-compiler';

const buildComponent = async (mark: string) => {
  const code = `export function Sample({ box, width = box.width }) {
    ${mark}
    return <p>{width}</p>;
  }`;
  // Answers for the entry itself, so sample.tsx need not exist on disk; React's own imports stay
  // external.
  const sample = { name: 'sample', resolveId: (id: string) => id, load: () => code };
  return build({
    configFile: false,
    logLevel: 'silent',
    plugins: [sample, await cachedReactCompiler()],
    build: { write: false, rolldownOptions: { input: 'sample.tsx', external: /^react/ } },
  });
};

it('fails the build of a component that the compiler would skip, unless it is marked', async () => {
  await expect(buildComponent('')).rejects.toThrow('Sample');
  await expect(buildComponent("'use no memo';")).resolves.toBeDefined();
});
