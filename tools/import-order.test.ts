/*
 * Tests the import check from outside, by its exit code and error output. Each case writes a
 * single source file into a temporary project and starts the script there.
 */
import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';

/** Runs the check in a project of one file. */
function check(file: string, source: string) {
  // The script does its work as it loads and searches the working directory, so each run gets a
  // process and a folder of its own.
  const cwd = mkdtempSync(join(tmpdir(), 'import-order-'));
  onTestFinished(() => rmSync(cwd, { recursive: true }));
  mkdirSync(dirname(join(cwd, file)), { recursive: true });
  writeFileSync(join(cwd, file), source);
  return spawnSync(process.execPath, [join(import.meta.dirname, 'import-order.ts')], { cwd, encoding: 'utf8' });
}

// The imported files don't exist. The check compares paths only, so the text of the import is
// enough.
it.each([
  ['a plain import', "import { go } from '../../workspace/go';", 'src/workspace/go'],
  ['a type-only import', "import type { Bill } from '../../state/bill';", 'src/state/bill'],
  ['a late import', "const load = () => import('../../today/feed');", 'src/today/feed'],
  ['a style import', "import '../../assistant/assistant.css';", 'src/assistant/assistant.css'],
  ['an import of the stand-in', "import { x } from '../../../stand-in/x.ts';", 'stand-in/x.ts'],
])('refuses %s that goes up', (_, source, target) => {
  const { status, stderr } = check('src/kit/list/Table.tsx', source);
  expect(stderr).toContain(`src/kit/list/Table.tsx must not import ${target}:`);
  expect(status).toBe(1);
});

// Going down, staying in the folder and naming a package all pass. A folder without a place fails
// even when its file is empty.
it.each([
  ['src/kit/Button.tsx', "import '../lib/x'; import './icons'; import 'react';", 0],
  ['src/kit/Button.test.tsx', "import '../workspace/go';", 0],
  ['src/unlisted/x.ts', '', 1],
])('%s with "%s" ends with status %i', (file, source, status) => {
  expect(check(file, source).status).toBe(status);
});
