// The blog, the articles and the legal documents share the route of unknown addresses. Every route is listed in the
// script of every page, and a route such as "legal/:slug" would claim addresses for which no page was built.
import { useEffect } from 'react';
import { isRouteErrorResponse, type ShouldRevalidateFunction } from 'react-router';
import { AuthProvider } from '../auth/AuthProvider';
import { BRAND_NAME } from '../lib/build-settings';
import { Article } from '../site/blog/Article';
import { BLOG_DESCRIPTION, BlogList } from '../site/blog/BlogList';
import { pageMeta } from '../site/blog/blog-post';
import { contentAt } from '../site/content.server';
import { LegalPage } from '../site/legal/LegalPage';
import { movedTo } from '../site/moved-pages';
import { SitePageShell } from '../site-frame/SitePageShell';
import type { Route } from './+types/content';
import NotFound, { meta as notFoundMeta } from './not-found';
import { ErrorBoundary as PageError } from './page-error';

export const loader = ({ params }: Route.LoaderArgs) => contentAt(`/${params['*']}`.replace(/\/$/, ''));

export const shouldRevalidate: ShouldRevalidateFunction = ({ currentUrl, nextUrl }) =>
  currentUrl.pathname !== nextUrl.pathname;

export function meta({ loaderData: content }: Route.MetaArgs) {
  if (!content) return notFoundMeta();
  if (content.kind === 'moved') return [{ title: BRAND_NAME }];
  if (content.kind === 'blog') return pageMeta('Blog', BLOG_DESCRIPTION);
  if (content.kind === 'article') return pageMeta(content.post.title, content.post.description);
  const { title, effectiveDate } = content.legal;
  return pageMeta(title, `${BRAND_NAME} ${title}. Effective ${effectiveDate}.`);
}

export default function Content({ loaderData: content }: Route.ComponentProps) {
  if (!content) return <NotFound />;
  if (content.kind === 'moved') return <Forward />;
  if (content.kind === 'legal') return <LegalPage legal={content.legal} guide={content.guide} />;
  return (
    <AuthProvider>
      <SitePageShell>
        {content.kind === 'blog' ? <BlogList teasers={content.teasers} /> : <Article post={content.post} />}
      </SitePageShell>
    </AuthProvider>
  );
}

function Forward() {
  useEffect(() => window.location.replace(`${movedTo(window.location.pathname) ?? ''}/`), []);
  return null;
}

/** A link to an address without a page finds no data file. */
export function ErrorBoundary({ error }: Route.ErrorBoundaryProps) {
  return isRouteErrorResponse(error) && error.status === 404 ? <NotFound /> : <PageError />;
}
