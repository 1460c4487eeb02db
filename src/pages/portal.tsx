import { useMatch } from 'react-router';
import { CustomerPortalPage } from '../site/portals/CustomerPortalPage';
import { SupplierPortalPage } from '../site/portals/SupplierPortalPage';

export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: 'Plovrin — From contract to payment, without the busywork' }];

export default function Portal() {
  return useMatch('/portal/supplier') ? <SupplierPortalPage /> : <CustomerPortalPage />;
}
