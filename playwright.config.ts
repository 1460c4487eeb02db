import { defineConfig, devices } from '@playwright/test';
import { findTestBrowser } from './tools/browser.mjs';

/** Each build gets its own server on a free port, so that no test runs against a server left by another run. */
const site = (name: string) => ({
  command: `node tools/preview.ts build/test/${name}`,
  wait: { stdout: new RegExp(`localhost:(?<plovrin_${name}_port>\\d+)`) },
});
const port = (name: string) => process.env[`PLOVRIN_${name.toUpperCase()}_PORT`];
const project = (name: string, build: string, device: string) => ({
  name,
  testMatch: `${name}/**`,
  use: { ...devices[device], baseURL: `http://localhost:${port(build)}` },
});

export default defineConfig({
  testDir: 'tests/e2e',
  fullyParallel: true,
  workers: '75%',
  // Recording a trace nearly doubles a test's work, so only a failed test is run again with one. If it passes then, the
  // run succeeds, and names it at its end as flaky.
  retries: 1,
  // Generous timeouts, for long flows on a busy machine.
  timeout: 120_000,
  expect: { timeout: 15_000 },
  forbidOnly: Boolean(process.env.CI),
  reporter: 'list',
  use: {
    // Without these limits, a call that hangs takes the whole test's time, and nothing names it.
    actionTimeout: 30_000,
    navigationTimeout: 60_000,
    launchOptions: {
      executablePath: findTestBrowser(),
      args: ['--disable-gpu'],
      // Windows and Linux show scroll bars, which take room and cover what is drawn below them.
      ignoreDefaultArgs: ['--hide-scrollbars'],
    },
    trace: 'on-first-retry',
  },
  projects: [
    project('web', 'web', 'Desktop Chrome'),
    project('phone', 'mobile', 'Pixel 7'),
    project('sample', 'sample', 'Desktop Chrome'),
  ],
  webServer: [site('web'), site('mobile'), site('sample')],
});
