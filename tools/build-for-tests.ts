import { spawn } from 'node:child_process';
import { text } from 'node:stream/consumers';

/** The test builds, which run in parallel and have folders of their own. `sample` has no API and no sign-in. */
const BUILDS = [
  { name: 'web', target: 'web', mode: 'stand-in' },
  { name: 'mobile', target: 'mobile', mode: 'stand-in' },
  { name: 'sample', target: 'web', mode: 'sample' },
];

async function build({ name, target, mode }: (typeof BUILDS)[number]) {
  const env = { ...process.env, PLOVRIN_TARGET: target, PLOVRIN_OUT: `build/test/${name}` };
  const child = spawn(`react-router build --mode ${mode}`, { env, shell: true, stdio: ['ignore', 'pipe', 'pipe'] });
  const ended = new Promise<number | null>((resolve) => child.on('close', resolve));
  const output = await Promise.all([text(child.stdout), text(child.stderr)]);
  if ((await ended) === 0) return;
  console.error(`The build "${name}" failed:\n${output.join('')}`);
  process.exitCode = 1;
}

// Names on the command line choose among the builds.
const chosen = process.argv.slice(2);
await Promise.all(BUILDS.filter(({ name }) => chosen.length === 0 || chosen.includes(name)).map(build));
