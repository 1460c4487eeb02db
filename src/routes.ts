import { index, layout, type RouteConfig, route } from '@react-router/dev/routes';

export default [
  index('pages/front.tsx'),
  // One session for all of these: links between them keep the sign-in alive.
  layout('pages/session.tsx', [
    route('login', 'pages/login.tsx'),
    route('invite', 'pages/invite.tsx'),
    route('app/*', 'pages/app.tsx'),
  ]),
  route('*', 'pages/not-found.tsx'),
] satisfies RouteConfig;
