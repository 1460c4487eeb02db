import { afterEach, expect, it, vi } from 'vitest';
import { linkOnThisOrigin, pageOnThisOrigin, publicOrigin } from './token-link';

vi.mock('../build-settings', () => ({ isMobileBuild: true, SITE_HOST: 'plovrin.example' }));
afterEach(() => vi.unstubAllGlobals());

it.each(['https://localhost', 'capacitor://localhost'])(
  'an app at %s hands out public links, and opens its own pages itself',
  (origin) => {
    vi.stubGlobal('window', { location: { href: `${origin}/app` } });
    const link = 'https://api.plovrin.example/bill/a?log=1';
    expect(linkOnThisOrigin(link, '/bill/')).toBe(link);
    expect(publicOrigin()).toBe('https://plovrin.example');
    expect(pageOnThisOrigin(link, '/bill/')).toBe(`${origin}/bill/a?log=1`);
  },
);
