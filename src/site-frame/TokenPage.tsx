import type { ReactNode } from 'react';
import { useParams } from 'react-router';
import { useAddress } from '../lib/address-bar';
import { BRAND_NAME, BRAND_TAGLINE } from '../lib/build-settings';
import { CompactFooter } from './CompactFooter';

/** The `meta` of a page that is opened from a link. */
export const tokenPageMeta = () => [{ title: `${BRAND_NAME} — ${BRAND_TAGLINE.replace(/\.$/, '')}` }];

/** The token under which the pages are pre-built. It also stands for a link without a token. */
export const NO_TOKEN = '_';

/**
 * The route parameter "token". It is null in the pre-built page, which must then show that it is loading. "." and ".."
 * count as no token: even encoded, they would change the path of a request.
 */
export function useLinkToken(): string | null {
  const { token = NO_TOKEN } = useParams();
  if (!useAddress()) return null;
  return token === '.' || token === '..' ? NO_TOKEN : token;
}

type PageLoadingProps = {
  label: string;
  /** At least the window's height, wherever the page scrolls as a whole. */
  height?: 'min-h-dvh' | 'max-sm:min-h-dvh';
};

/** Says what is loading, and keeps the footer out of sight, which the content would push away as it arrives. */
export const PageLoading = ({ label, height = 'max-sm:min-h-dvh' }: PageLoadingProps) => (
  <p role="status" className={`flex-1 py-16 text-center text-ink-2 ${height}`}>
    {label}
  </p>
);

type TokenPageProps = {
  header: ReactNode;
  /** The text of the compact footer. Without it the page has no footer. */
  purpose?: string;
  /** From this breakpoint up the page is as high as the window, and its content scrolls by itself. */
  fillsFrom?: keyof typeof FILLS;
  /** Classes for the `main` element, a flex column that takes the room between header and footer. */
  className?: string;
  children: ReactNode;
};

const FILLS = { sm: 'sm:not-low:h-dvh', lg: 'lg:h-dvh' };

/** The frame of a page that is opened from a link, without an account. */
export const TokenPage = ({ header, purpose, fillsFrom, className = '', children }: TokenPageProps) => (
  <div className={`flex min-h-dvh flex-col bg-canvas ${fillsFrom ? FILLS[fillsFrom] : ''}`}>
    {header}
    <main className={`flex min-h-0 flex-1 flex-col ${className}`}>{children}</main>
    {purpose && <CompactFooter purpose={purpose} />}
  </div>
);
