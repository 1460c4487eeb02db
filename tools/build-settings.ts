import { execFileSync } from 'node:child_process';
import { existsSync, globSync, readFileSync } from 'node:fs';
import { loadEnv, type Plugin } from 'vite';
import phoneApp from '../capacitor.config.json' with { type: 'json' };

type Settings = Record<string, string | undefined>;

/** The demo and the tests bring their own settings, so that real values in .env can't reach them. */
const folderOf = (mode: string) => (mode === 'production' ? '.' : 'stand-in/settings');
/** They take only these from the environment. */
const SETTINGS_OF_ALL_BUILDS = ['PLOVRIN_TARGET', 'PLOVRIN_OUT', 'PLOVRIN_REVISION'];

const isFullAddress = (address: string) => /^https?:\/\//.test(address);
const isReportAddress = (address: string) => /^https?:\/\/[^/@]+@[^/@]+\/(.+\/)?\d+$/.test(address);

/** What keeps a build with these settings from working. */
export function faultsIn(settings: Settings): string[] {
  const needsFullAddress = (name: string) => name === 'PLOVRIN_API_URL' && settings.PLOVRIN_TARGET === 'mobile';
  const faults: string[] = [];
  for (const [name, address] of Object.entries(settings)) {
    if (!name.endsWith('_URL') || !address || isFullAddress(address)) continue;
    if (needsFullAddress(name)) {
      faults.push(`${name} is "${address}", but a phone needs the full address, with https://.`);
    } else if (!address.startsWith('/')) {
      faults.push(`${name} is "${address}", but must begin with https://, http:// or "/".`);
    }
  }
  const reports = settings.PLOVRIN_ERROR_REPORTS_URL;
  if (reports && !isReportAddress(reports)) {
    faults.push(
      `PLOVRIN_ERROR_REPORTS_URL is "${reports}", but must be a Sentry DSN, such as https://key@sentry.example/1.`,
    );
  }
  return faults;
}

/** The settings and files that still hold what the project came with. */
function examplesIn(settings: Settings): string[] {
  const examples = Object.keys(settings).filter((name) => /\bexample\b/i.test(settings[name] ?? ''));
  const legalTexts = globSync('src/site/legal/texts/*.json');
  if (legalTexts.some((file) => /provisional/.test(readFileSync(file, 'utf8')))) {
    examples.push('the legal texts in src/site/legal/texts');
  }
  if (!existsSync('public/templates/fw9.pdf')) {
    examples.push('the form W-9, which belongs at public/templates/fw9.pdf');
  }
  return examples;
}

/** What an operator should know about a build before putting it online. */
export function remarksOn(settings: Settings): string[] {
  const {
    PLOVRIN_SIGN_IN_API_KEY: key,
    PLOVRIN_SIGN_IN_AUTH_DOMAIN: domain,
    PLOVRIN_SIGN_IN_PROJECT_ID: id,
  } = settings;
  const hasApi = Boolean(settings.PLOVRIN_API_URL);
  const hasSignIn = Boolean(key && domain && id);
  const remarks: string[] = [];
  if (!hasApi && !hasSignIn) {
    remarks.push('This build shows the sample workspace: neither an API nor sign-in is set.');
  }
  if (hasApi && !hasSignIn) {
    remarks.push('WARNING: an API is set, but no sign-in. The workspace shows only sample data.');
  }
  if (hasSignIn && !hasApi) {
    remarks.push(
      'WARNING: sign-in is set, but no API. People would sign in and work in sample data, and nothing is saved.',
    );
  }
  if (settings.PLOVRIN_TARGET === 'mobile' && phoneApp.appId !== settings.PLOVRIN_ANDROID_APP_ID) {
    remarks.push(
      `WARNING: PLOVRIN_ANDROID_APP_ID is not the app of capacitor.config.json, which is "${phoneApp.appId}".`,
    );
  }
  const examples = examplesIn(settings);
  if (examples.length > 0) remarks.push(`Still examples:\n${examples.map((one) => `  ${one}`).join('\n')}`);
  return remarks;
}

/** The source revision, with which a build is labelled. A source tree without git builds too, without the label. */
function revision() {
  try {
    return execFileSync('git', ['rev-parse', 'HEAD'], { stdio: ['ignore', 'pipe', 'ignore'], encoding: 'utf8' }).trim();
  } catch {
    return '';
  }
}

/** The settings of a build. They also go into the environment, where react-router.config.ts reads the target. */
export function readSettings(mode: string): Settings {
  for (const name of Object.keys(process.env)) {
    const isForeign = mode !== 'production' && name.startsWith('PLOVRIN_') && !SETTINGS_OF_ALL_BUILDS.includes(name);
    if (isForeign) delete process.env[name];
  }
  const settings = loadEnv(mode, folderOf(mode), 'PLOVRIN_');
  Object.assign(process.env, settings, { PLOVRIN_REVISION: settings.PLOVRIN_REVISION || revision() });
  return settings;
}

/** Finds the build settings, and refuses to build with those that can't work. */
export const buildSettings = (): Plugin => ({
  name: 'build-settings',
  config(_, { mode, command }) {
    const settings = readSettings(mode);
    const faults = command === 'build' && mode === 'production' ? faultsIn(settings) : [];
    if (faults.length > 0) {
      // An error thrown here would bury its line under the stack of the build tools.
      console.error(`\n${faults.join('\n')}\n`);
      process.exit(1);
    }
    return { envDir: folderOf(mode) };
  },
});
