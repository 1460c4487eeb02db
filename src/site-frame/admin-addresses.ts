/** The addresses of the operators' console. */
export const ADMIN = {
  home: '/admin',
  signups: '/admin/signups',
  issues: '/admin/newsletter/issues',
  // The id goes into the path as it stands: `issue(7)` and `issue('7')` both give
  // `/admin/newsletter/issues/7`.
  issue: (id: number | string) => `/admin/newsletter/issues/${id}`,
  subscribers: '/admin/newsletter/subscribers',
  push: '/admin/push',
  appVersions: '/admin/app-versions',
} as const;
