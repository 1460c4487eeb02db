// The browser for tests: one that is on the machine already, or a new one. Runs on the machine's own Node too.
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium } from '@playwright/test';

const NAMES = ['chromium', 'google-chrome-stable', 'google-chrome'];
const PLACES = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  join(process.env.PROGRAMFILES ?? '', 'Google/Chrome/Application/chrome.exe'),
];

/** Where the browser is, or nothing. BROWSER_PATH names another one. */
export function findBrowser() {
  const folders = (process.env.PATH ?? '').split(delimiter);
  const onPath = folders.flatMap((folder) => NAMES.map((name) => join(folder, name)));
  return [process.env.BROWSER_PATH, chromium.executablePath(), ...onPath, ...PLACES].find(
    (path) => path && existsSync(path),
  );
}

/** The command that brings a browser when there is none. */
export function browserInstallation() {
  if (findBrowser()) return undefined;
  return process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')
    ? 'apt-get update -qq && apt-get install -yqq --no-install-recommends chromium fonts-liberation'
    : 'npx playwright install chromium';
}
