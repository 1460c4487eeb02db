import { ConnectCallback } from '../connections/ConnectCallback';

export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: 'Plovrin — From contract to payment, without the busywork' }];

export default function QuickBooksCallback() {
  return <ConnectCallback service="quickbooks" />;
}
