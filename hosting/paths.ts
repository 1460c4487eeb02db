import rewrites from './rewrites.json' with { type: 'json' };

/** The pages that are built as files. A page whose address holds a token or an id is built once; the host rewrites to it. */
export const PATHS = [
  '/',
  '/404/',
  '/invite/',
  '/login/',
  '/google-callback/',
  '/quickbooks-callback/',
  '/pay/complete/',
  '/pay/cancel/',
  ...rewrites.map(({ to }) => to.replace('index.html', '')),
];
