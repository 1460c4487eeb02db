import { appendFile, readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Plugin } from 'vite';

/** The notices of all packages in a build. The file lies in the hosted folder, and no page loads it. */
export const LICENSES = 'licenses.md';

/** Vite lists the packages that it bundles itself. These come inside something else. */
const INSIDE_OTHERS = {
  tailwindcss: 'the style sheet',
  pako: 'jszip',
  lie: 'jszip',
  immediate: 'jszip',
  setimmediate: 'jszip',
  '@babel/helpers': 'dompurify',
};

async function noticeOf([name, place]: [string, string]) {
  const folder = `node_modules/${name}`;
  const file = (await readdir(folder)).find((one) => /^licen[cs]e/i.test(one));
  if (!file) throw new Error(`${folder} has no licence to put into ${LICENSES}`);
  return `\n## ${name}, in ${place}\n\n${await readFile(join(folder, file), 'utf8')}`;
}

/** A build plugin that completes Vite's list. */
export const completeLicenses = (): Plugin => ({
  name: 'complete-licenses',
  apply: 'build',
  applyToEnvironment: ({ name }) => name === 'client',
  async writeBundle({ dir = '' }) {
    const notices = await Promise.all(Object.entries(INSIDE_OTHERS).map(noticeOf));
    await appendFile(join(dir, LICENSES), notices.join(''));
  },
});
