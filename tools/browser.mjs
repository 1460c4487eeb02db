// The browser for tests: one that is on the machine already, or a new one. Runs on the machine's own Node too.
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium } from '@playwright/test';

const NAMES = ['chromium', 'google-chrome-stable', 'google-chrome'];
const PLACES = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  join(process.env.PROGRAMFILES ?? '', 'Google/Chrome/Application/chrome.exe'),
];

const onPath = (names) =>
  (process.env.PATH ?? '').split(delimiter).flatMap((folder) => names.map((name) => join(folder, name)));
const firstOf = (paths) => [process.env.BROWSER_PATH, ...paths].find((path) => path && existsSync(path));

/** Where the browser is, or nothing. BROWSER_PATH names another one. */
export const findBrowser = () => firstOf([chromium.executablePath(), ...onPath(NAMES), ...PLACES]);

/** Prefers Chromium's headless shell, in which the tests need a third less work than in the whole browser. */
export const findTestBrowser = () => firstOf(onPath(['chromium-headless-shell'])) ?? findBrowser();

/** The commands that install a browser. The list is empty when one is installed already. */
export function browserInstallation() {
  if (findBrowser()) return [];
  return process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')
    ? [
        'apt-get update -qq && apt-get install -yqq --no-install-recommends chromium chromium-headless-shell fonts-liberation',
      ]
    : ['npx playwright install chromium'];
}
