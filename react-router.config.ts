import { rename } from 'node:fs/promises';
import type { Config } from '@react-router/dev/config';
import { PATHS } from './hosting/paths.ts';

const target = process.env.PLOVRIN_TARGET === 'mobile' ? 'mobile' : 'web';
const buildDirectory = process.env.PLOVRIN_OUT ?? `build/${target}`;

export default {
  appDirectory: 'src',
  ssr: false,
  buildDirectory,
  prerender: { paths: PATHS, concurrency: 8 },
  buildEnd: () => rename(`${buildDirectory}/client/404/index.html`, `${buildDirectory}/client/404.html`),
} satisfies Config;
