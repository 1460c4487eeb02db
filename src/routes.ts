import { index, layout, type RouteConfig, route } from '@react-router/dev/routes';

/** Routes that share one module add almost nothing to the list of routes, which every page loads. */
const sharing = (file: string, paths: string[]) => paths.map((path) => route(path, file, { id: path }));

export default [
  index('pages/front.tsx'),
  // These routes share one session, so navigating between them doesn't restart the sign-in.
  layout('pages/session.tsx', [
    route('login', 'pages/login.tsx'),
    route('invite', 'pages/invite.tsx'),
    route('app/*', 'pages/app.tsx'),
    route('admin/*', 'pages/admin.tsx'),
    ...(process.env.NODE_ENV === 'development' ? [route('changelog', 'pages/changelog.tsx')] : []),
  ]),
  route('google-callback', 'pages/google-callback.tsx'),
  route('quickbooks-callback', 'pages/quickbooks-callback.tsx'),
  // The host serves these pages for all that begins so. A link that was cut off must then open them too.
  route('bill/:token?/*', 'pages/bill.tsx'),
  route('negotiate/:token?/*', 'pages/negotiate.tsx'),
  route('sign/:token?/*', 'pages/sign.tsx'),
  route('pay/complete', 'pages/pay-complete.tsx'),
  route('pay/cancel', 'pages/pay-cancel.tsx'),
  route('early-access', 'pages/early-access.tsx'),
  route('blog/updates/:id?/*', 'pages/update.tsx'),
  ...sharing('pages/newsletter.tsx', ['newsletter', 'newsletter/confirm', 'newsletter/unsubscribe']),
  ...sharing('pages/portal.tsx', ['portal/customer', 'portal/supplier']),
  route('*', 'pages/content.tsx'),
] satisfies RouteConfig;
