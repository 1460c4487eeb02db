import { globSync, readFileSync } from 'node:fs';
import { LEGAL_DOCUMENTS } from '../src/site-frame/legal-documents.ts';
import rewrites from './rewrites.json' with { type: 'json' };

const articles = globSync('src/site/blog/posts/*.json').map(
  (file) => `${JSON.parse(readFileSync(file, 'utf8')).path}/`,
);

/** The pages that hold their whole text. They are drawn before any script is asked for (tools/content-pages.ts). */
export const CONTENT_PATHS = [...new Set(['/', ...LEGAL_DOCUMENTS.map(({ slug }) => `/legal/${slug}/`), ...articles])];

/** The pages that are built as files. A page whose address holds a token or an id is built once; the host rewrites to it. */
export const PATHS = [
  ...CONTENT_PATHS,
  '/blog/',
  '/404/',
  '/invite/',
  '/login/',
  '/google-callback/',
  '/quickbooks-callback/',
  '/pay/complete/',
  '/pay/cancel/',
  '/early-access/',
  '/newsletter/',
  '/newsletter/confirm/',
  '/newsletter/unsubscribe/',
  '/portal/customer/',
  '/portal/supplier/',
  ...['signups', 'newsletter/issues', 'newsletter/subscribers'].flatMap((page) => [`/admin/${page}/`, `/${page}/`]),
  '/newsletter/admin/',
  '/admin/push/',
  '/admin/app-versions/',
  ...rewrites.map(({ to }) => to.replace('index.html', '')),
];
