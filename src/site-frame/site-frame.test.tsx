/*
 * Renders the header, the footers and the site's link by themselves, and checks which links appear
 * and where they lead. `show` puts a piece inside a memory router and an auth context that holds
 * just the session a case gives, so no provider has to load one. `target` then reads the address
 * of a link from what was rendered.
 */
import { render, screen, within } from '@testing-library/react';
import type { ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { expect, it } from 'vitest';
import { AuthContext, type AuthContextValue } from '../auth/AuthProvider';
import { CompactFooter } from './CompactFooter';
import { Link } from './Link';
import { PlovrinFooter } from './PlovrinFooter';
import { SiteHeader } from './SiteHeader';

const show = (content: ReactNode, session: object = {}) =>
  render(
    <MemoryRouter>
      <AuthContext value={session as AuthContextValue}>{content}</AuthContext>
    </MemoryRouter>,
  );
/**
 * `getByRole` throws when no link or more than one has this name, so the name must be unique in
 * what is shown.
 */
const target = (name: string) => screen.getByRole('link', { name }).getAttribute('href');

// The slash goes to the end of the path, before a query or a fragment. `/#pricing` stays, because
// its path is already `/`.
it.each([
  ['/', '/'],
  ['/blog', '/blog/'],
  ['/blog/', '/blog/'],
  ['/login?next=/app', '/login/?next=/app'],
  ['/legal/security#questions', '/legal/security/#questions'],
  ['/#pricing', '/#pricing'],
])('a link to %s leads to %s', (to, href) => {
  show(<Link to={to}>There</Link>);
  expect(target('There')).toBe(href);
});

// A known user counts more than `loading`, and the admin link needs exactly `true`: the text 'yes'
// is not enough.
it.each([
  [{ loading: true }, []],
  [{ loading: false }, ['Sign In', 'Get Started Free']],
  [{ loading: true, user: {} }, ['Open App']],
  [{ user: {}, me: { platform_admin: 'yes' } }, ['Open App']],
  [{ user: {}, me: { platform_admin: true } }, ['Admin', 'Open App']],
])('with the session %j the header offers %j', (session, offered) => {
  show(<SiteHeader />, session);
  // `queryAll` returns an empty list where `getAll` would throw, and the loading case expects no
  // links.
  const links = screen.queryAllByRole('link', { name: /Admin|Open App|Sign In|Get Started/ });
  expect(links.map((link) => link.textContent)).toEqual(offered);
});

it.each([
  [<SiteHeader key="home" home />, '#pricing'],
  [<SiteHeader key="other" />, '/#pricing'],
  [<PlovrinFooter key="home" />, '#pricing'],
  [<PlovrinFooter key="other" productLinksAbsolute />, '/#pricing'],
])('only the landing page links to its own sections (%#)', (piece, href) => {
  show(piece);
  expect(target('Pricing')).toBe(href);
});

it.each([{}, { user: {}, me: { platform_admin: true } }])(
  'above a form, no link of the header leaves the page (%j)',
  (session) => {
    show(<SiteHeader inNewTab />, session);
    for (const link of screen.getAllByRole('link')) expect(link.getAttribute('target')).toBe('_blank');
  },
);

it('the compact footer names two of the legal documents', () => {
  show(<CompactFooter purpose="Secure document signing" />);
  const links = within(screen.getByRole('navigation', { name: 'Legal' })).getAllByRole('link');
  expect(links.map((link) => link.textContent)).toEqual(['Terms', 'Privacy', 'Support']);
});
