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
  const reports = settings.PLOVRIN_ERROR_REPORTS_URL;
  return [
    ...Object.entries(settings).flatMap(([name, address]) => {
      if (!name.endsWith('_URL') || !address || isFullAddress(address)) return [];
      if (needsFullAddress(name)) return `${name} is "${address}", but a phone needs the full address, with https://.`;
      return address.startsWith('/') ? [] : `${name} is "${address}", but must begin with https://, http:// or "/".`;
    }),
    ...(reports && !isReportAddress(reports)
      ? [`PLOVRIN_ERROR_REPORTS_URL is "${reports}", but must be a Sentry DSN, such as https://key@sentry.example/1.`]
      : []),
  ];
}

/** What an operator should know about a build before putting it online. */
export function remarksOn(settings: Settings): string[] {
  const {
    PLOVRIN_SIGN_IN_API_KEY: key,
    PLOVRIN_SIGN_IN_AUTH_DOMAIN: domain,
    PLOVRIN_SIGN_IN_PROJECT_ID: id,
  } = settings;
  const [hasApi, hasSignIn] = [Boolean(settings.PLOVRIN_API_URL), Boolean(key && domain && id)];
  const examples = [
    ...Object.entries(settings).flatMap(([name, value]) => (/\bexample\b/i.test(value ?? '') ? name : [])),
    ...(globSync('src/site/legal/texts/*.json').some((file) => /provisional/.test(readFileSync(file, 'utf8')))
      ? ['the legal texts in src/site/legal/texts']
      : []),
    ...(existsSync('public/templates/fw9.pdf') ? [] : ['the form W-9, which belongs at public/templates/fw9.pdf']),
  ];
  return [
    ...(hasApi || hasSignIn ? [] : ['This build shows the sample workspace: neither an API nor sign-in is set.']),
    ...(hasApi && !hasSignIn ? ['WARNING: an API is set, but no sign-in. The workspace shows only sample data.'] : []),
    ...(hasSignIn && !hasApi
      ? ['WARNING: sign-in is set, but no API. People would sign in and work in sample data, and nothing is saved.']
      : []),
    ...(settings.PLOVRIN_TARGET === 'mobile' && phoneApp.appId !== settings.PLOVRIN_ANDROID_APP_ID
      ? [`WARNING: PLOVRIN_ANDROID_APP_ID is not the app of capacitor.config.json, which is "${phoneApp.appId}".`]
      : []),
    ...(examples.length > 0 ? [`Still examples:\n${examples.map((one) => `  ${one}`).join('\n')}`] : []),
  ];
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
