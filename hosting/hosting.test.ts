import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import routes from '../src/routes';
import firebase from './firebase.json' with { type: 'json' };
import { PATHS } from './paths.ts';
import rewrites from './rewrites.json' with { type: 'json' };

type Route = (typeof routes)[number];

const addresses = (all: Route[], parent = ''): string[] =>
  all.flatMap(({ path, index, children }) => {
    const address = path ? `${parent}/${path}` : parent;
    return [...(path || index ? [address || '/'] : []), ...addresses(children ?? [], address)];
  });

/**
 * Whether an address has a variable part, such as a token or an id. Its page is built once and served for all values.
 */
const isOpen = (address: string) => /[:*]/.test(address);

it('every page is built as a file that the host finds', () => {
  const pages = addresses(routes).filter((address) => address !== '/*');
  const sources = rewrites.map(({ from }) => from);
  for (const page of pages.filter(isOpen)) expect(sources).toContain(page.replace(/:.*/, '*'));
  for (const page of pages.filter((address) => !isOpen(address)))
    expect(PATHS).toContain(`${page}/`.replace('//', '/'));
  for (const { to } of rewrites) expect(PATHS).toContain(to.replace('index.html', ''));
});

it('nginx and Firebase get the same rewrites', () => {
  const rule = /location ~ \^(\S+)\(\/\|\$\) \{ try_files \$uri \$uri\/index\.html (\S+); \}/g;
  const nginx = readFileSync('hosting/nginx.conf', 'utf8').matchAll(rule);
  expect(Array.from(nginx, ([, folder, to]) => ({ from: `${folder}/*`, to }))).toEqual(rewrites);
  const firebaseRewrites = rewrites.map(({ from, to }) => ({
    source: from.replace('/*', '{,/**}'),
    destination: to,
  }));
  expect(firebase.hosting.rewrites).toEqual(firebaseRewrites);
});
