import { rename } from 'node:fs/promises';
import type { Config } from '@react-router/dev/config';
import { CONTENT_PATHS, PATHS } from './hosting/paths.ts';
import { remarksOn } from './tools/build-settings.ts';
import { drawBeforeScripts } from './tools/content-pages.ts';
import { putImportMapIntoPages } from './tools/import-map.ts';
import { shortenRouteList } from './tools/route-list.ts';
import { tellUnsupportedBrowsers } from './tools/unsupported.ts';

const target = process.env.PLOVRIN_TARGET === 'mobile' ? 'mobile' : 'web';
const buildDirectory = process.env.PLOVRIN_OUT || `build/${target}`;

export default {
  appDirectory: 'src',
  ssr: false,
  buildDirectory,
  prerender: { paths: PATHS, concurrency: 8 },
  async buildEnd({ viteConfig: { env, mode } }) {
    const site = `${buildDirectory}/client`;
    await rename(`${site}/404/index.html`, `${site}/404.html`);
    await putImportMapIntoPages(site);
    await shortenRouteList(site);
    await tellUnsupportedBrowsers(site, CONTENT_PATHS);
    if (target === 'web') await drawBeforeScripts(site, CONTENT_PATHS);
    // The phone app loads every address with index.html. Text in it would stay above the page that belongs there.
    else await rename(`${site}/__spa-fallback.html`, `${site}/index.html`);
    if (mode === 'production') for (const remark of remarksOn(env)) console.log(`\n${remark}`);
  },
} satisfies Config;
