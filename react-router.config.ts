import { rename } from 'node:fs/promises';
import type { Config } from '@react-router/dev/config';
import { PATHS } from './hosting/paths.ts';
import { putImportMapIntoPages } from './tools/import-map.ts';

const target = process.env.PLOVRIN_TARGET === 'mobile' ? 'mobile' : 'web';
const buildDirectory = process.env.PLOVRIN_OUT ?? `build/${target}`;

export default {
  appDirectory: 'src',
  ssr: false,
  buildDirectory,
  prerender: { paths: PATHS, concurrency: 8 },
  async buildEnd() {
    const site = `${buildDirectory}/client`;
    await rename(`${site}/404/index.html`, `${site}/404.html`);
    await putImportMapIntoPages(site);
  },
} satisfies Config;
