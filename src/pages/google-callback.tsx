import { ConnectCallback } from '../connections/ConnectCallback';

export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: 'Plovrin — From contract to payment, without the busywork' }];

export default function GoogleCallback() {
  return <ConnectCallback service="google" />;
}
