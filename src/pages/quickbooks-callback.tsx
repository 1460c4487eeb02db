import { ConnectCallback } from '../connections/ConnectCallback';
import { SITE_TITLE } from '../lib/build-settings';

export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: SITE_TITLE }];

export default function QuickBooksCallback() {
  return <ConnectCallback service="quickbooks" />;
}
