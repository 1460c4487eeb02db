// npm start and npm test: install what the lock file names when it has changed, then go. Runs on the machine's own Node.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));

const done = [];
function run(command) {
  const started = Date.now();
  const { status } = spawnSync(command, { shell: true, stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
  done.push(`${String(Math.round((Date.now() - started) / 1000)).padStart(5)} s  ${command}`);
}

const lock = readFileSync('package-lock.json', 'utf8');
const mark = 'node_modules/.installed-lock';
if (!existsSync(mark) || readFileSync(mark, 'utf8') !== lock) {
  run('npm ci --no-audit --no-fund --loglevel=error');
  writeFileSync(mark, lock);
}

if (process.argv[2] === 'start') {
  run('npm run --silent serve');
} else {
  const { browserInstallation } = await import('./browser.mjs'); // It needs what was just installed.
  for (const command of [browserInstallation(), 'npm run check', 'npm run unit', 'npm run e2e']) {
    if (command) run(command);
  }
  console.log(`\nAll passed.\n${done.join('\n')}`);
}
