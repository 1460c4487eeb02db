// npm start and npm test: install what the lock file names when it has changed, then go. Runs on the machine's own Node.
import { spawn } from 'node:child_process';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));

const secondsSince = (time) => String(Math.round((Date.now() - time) / 1000)).padStart(5);
const began = Date.now();
const done = [];

/** Runs a command and tells whether it succeeded. With `printAtEnd`, its output is held back and printed in one piece. */
async function run(command, printAtEnd) {
  const started = Date.now();
  const child = spawn(command, { shell: true, stdio: printAtEnd ? ['ignore', 'pipe', 'pipe'] : 'inherit' });
  const output = [];
  for (const stream of [child.stdout, child.stderr]) stream?.on('data', (chunk) => output.push(chunk));
  const status = await new Promise((resolve) => child.on('close', resolve));
  process.stdout.write(Buffer.concat(output));
  done.push(`${secondsSince(started)} s  ${command}`);
  if (status !== 0) console.error(`\nFailed: ${command}`);
  return status === 0;
}

/** Runs the commands side by side, and ends this script if one of them fails. */
async function step(...commands) {
  const results = await Promise.all(commands.map((command) => run(command, commands.length > 1)));
  if (results.includes(false)) process.exit(1);
}

const lock = readFileSync('package-lock.json', 'utf8');
const mark = 'node_modules/.installed-lock';
if (!existsSync(mark) || readFileSync(mark, 'utf8') !== lock) {
  await step('npm ci --no-audit --no-fund --loglevel=error');
  writeFileSync(mark, lock);
}

if (process.argv[2] === 'start') {
  await step('npm run --silent serve');
} else {
  const { browserInstallation } = await import('./browser.mjs'); // It needs what was just installed.
  console.log('Checks, unit tests and builds run side by side; the browser tests follow.');
  await step('npm run check', 'npm run unit', 'npm run e2e:build', ...browserInstallation());
  await step('npm run e2e:run');
  console.log(`\nAll passed.\n${done.join('\n')}\n${secondsSince(began)} s  in all`);
}
