/*
 * Gives tellUnsupportedBrowsers a temporary site with one minimal page and looks for the notice in
 * the rewritten file. Each case has its own folder, removed when the test ends.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { tellUnsupportedBrowsers } from './unsupported.ts';

it.each([
  ['app', true],
  ['newsletter', true],
  ['newsletters/2026-11-money', false],
  ['legal/terms', false],
])('%s/ tells a browser in which it cannot run: %s', async (page, isTold) => {
  const site = mkdtempSync(join(tmpdir(), 'unsupported-'));
  onTestFinished(() => rmSync(site, { recursive: true }));
  const file = join(site, page, 'index.html');
  mkdirSync(join(site, page), { recursive: true });
  writeFileSync(file, '<body>Hello</body>');
  // Only the legal page is named here; the newsletter issue must stay untouched without being
  // listed.
  await tellUnsupportedBrowsers(site, ['/legal/terms/']);
  expect(readFileSync(file, 'utf8').includes('needs JavaScript')).toBe(isTold);
});
