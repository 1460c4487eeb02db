import { exec } from 'node:child_process';
import { existsSync, globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { promisify } from 'node:util';
import type { Figure, Measure } from './measure.ts';
import { kBOf } from './sizes.ts';

const OUT = 'build/test/renewed';

/** The script that a returning visitor has to load again after a commit that changes no source. */
export const renewedByCommit: Measure = {
  name: 'script renewed by a commit alone',
  async run({ folder }) {
    const renewed = await renewedScripts(folder, '', { PLOVRIN_REVISION: 'c0ffee'.padEnd(40, '0') });
    return [figure(renewedByCommit.name, renewed, 0)];
  },
};

/** The script that a returning visitor has to load again after one line of `file` has changed. */
export function renewedByLine(file: string): Measure {
  const name = `script renewed by one line in ${basename(file)}, router's manifest aside`;
  return {
    name,
    async run({ folder }) {
      const options = '--config tools/bench/changed-line.config.ts';
      const renewed = await renewedScripts(folder, options, { BENCH_CHANGED_FILE: file });
      if (!renewed.some((script) => readFileSync(script, 'utf8').includes('lineChangedByBench'))) {
        throw new Error(`No script of the build holds ${file}`);
      }
      // The router's manifest lists the hashed names of the pages' chunks, so it has to change with any of them.
      const chunks = renewed.filter((script) => !basename(script).startsWith('manifest-'));
      return [figure(name, chunks, 1)];
    },
  };
}

/** Builds the site again, and names the scripts that differ from those in `folder` by name or content. */
async function renewedScripts(folder: string, options: string, settings: Record<string, string>) {
  // A measure that starts a dev server leaves NODE_ENV at "development", which would change every chunk.
  const env = { ...process.env, NODE_ENV: 'production', PLOVRIN_TARGET: 'web', PLOVRIN_OUT: OUT, ...settings };
  await promisify(exec)(`react-router build . --mode stand-in ${options}`, { env });
  const isKept = (script: string) =>
    existsSync(`${folder}/${script}`) && readFileSync(`${folder}/${script}`).equals(readFileSync(`${OUT}/${script}`));
  return globSync('client/**/*.js', { cwd: OUT })
    .filter((script) => !isKept(script))
    .map((script) => `${OUT}/${script}`);
}

function figure(what: string, renewed: string[], budget: number): Figure {
  const kB = renewed.reduce((sum, script) => sum + kBOf(script), 0);
  return {
    what,
    measured: `${renewed.length} (${kB.toFixed(1)} kB)`,
    budget: budget === 0 ? 'none' : 'its own chunk',
    isWithin: renewed.length <= budget,
    why: renewed.map((script) => basename(script)).join(' '),
  };
}
