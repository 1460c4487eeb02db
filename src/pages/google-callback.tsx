import { ConnectCallback } from '../connections/ConnectCallback';
import { SITE_TITLE } from '../lib/build-settings';

export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: SITE_TITLE }];

export default function GoogleCallback() {
  return <ConnectCallback service="google" />;
}
