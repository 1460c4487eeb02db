import { pageMeta } from '../site/blog/blog-post';
import { EarlyAccessPage } from '../site/early-access/EarlyAccessPage';

export { ErrorBoundary } from './page-error';

export const meta = () =>
  pageMeta(
    'Early access',
    'Join the Plovrin early access list. Contracts, invoices, and expenses in one calm workflow for service businesses.',
  );

export default EarlyAccessPage;
