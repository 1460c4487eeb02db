// npm start: serves the built site together with the stand-in, and builds it first if its sources have changed.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, globSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { welcome } from '../stand-in/listen.ts';
import { preview } from './preview.ts';

const BUILD = 'build/start';
const BUILT_FROM = `${BUILD}/built-from`;
const SOURCES = [
  '{src,public,hosting,tools}/**',
  '*.config.ts',
  'stand-in/settings/.env*',
  'package-lock.json',
  'tsconfig.json',
];
/** A browser keeps the sign-in for one address, so each start tries the same port first. */
const USUAL_PORT = 4173;

function fingerprint() {
  const hash = createHash('sha256');
  for (const file of globSync(SOURCES, { exclude: ['**/*.test.*'] }).sort()) {
    if (statSync(file).isFile()) hash.update(`${file}\0`).update(readFileSync(file));
  }
  return hash.digest('hex');
}

const sources = fingerprint();
if (!existsSync(BUILT_FROM) || readFileSync(BUILT_FROM, 'utf8') !== sources) {
  console.log('Building the site…');
  rmSync(BUILT_FROM, { force: true });
  const env = { ...process.env, PLOVRIN_TARGET: 'web', PLOVRIN_OUT: BUILD };
  const build = spawnSync('react-router build --mode stand-in', { env, shell: true, encoding: 'utf8' });
  if (build.status !== 0) {
    console.error(`The build failed:\n${build.stdout}${build.stderr}`);
    process.exit(1);
  }
  writeFileSync(BUILT_FROM, sources);
}
const origin = await preview(BUILD, console.log, USUAL_PORT).catch(() => preview(BUILD, console.log));
console.log(welcome(origin));
