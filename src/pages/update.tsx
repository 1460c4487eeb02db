import { AuthProvider } from '../auth/AuthProvider';
import { useAddress } from '../lib/address-bar';
import { pageMeta } from '../site/blog/blog-post';
import { NewsletterUpdatePage } from '../site/blog/NewsletterUpdatePage';
import { SitePageShell } from '../site-frame/SitePageShell';
import type { Route } from './+types/update';

export { ErrorBoundary } from './page-error';

export const meta = () => pageMeta('Product update', 'What is new in Plovrin.');

export default function Update({ params }: Route.ComponentProps) {
  // One page is built for all ids, so the id counts only once the address can be read.
  const issueId = useAddress() && Number(params.id);
  return (
    <AuthProvider>
      <SitePageShell>
        <NewsletterUpdatePage issueId={issueId} />
      </SitePageShell>
    </AuthProvider>
  );
}
