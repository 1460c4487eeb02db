import { AuthProvider } from '../auth/AuthProvider';
import { BRAND_TAGLINE, isMobileBuild, SITE_TITLE } from '../lib/build-settings';
import { POST_TEASERS } from '../site/blog/posts.server';
import { PlovrinLanding } from '../site/landing/PlovrinLanding';
import { MobileStart } from '../site-frame/MobileStart';
import type { Route } from './+types/front';

export { ErrorBoundary } from './page-error';

export const loader = () => ({ newestPost: POST_TEASERS[0] });

export const meta = () => [{ title: SITE_TITLE }, { name: 'description', content: BRAND_TAGLINE }];

/** The site's landing page. The phone app skips it and opens the workspace. */
export default function Front({ loaderData }: Route.ComponentProps) {
  if (isMobileBuild) return <MobileStart />;
  return (
    <AuthProvider>
      <PlovrinLanding newestPost={loaderData.newestPost} />
    </AuthProvider>
  );
}
