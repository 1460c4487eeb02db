import { useMatch } from 'react-router';
import { SITE_TITLE } from '../lib/build-settings';
import { CustomerPortalPage } from '../site/portals/CustomerPortalPage';
import { SupplierPortalPage } from '../site/portals/SupplierPortalPage';

export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: SITE_TITLE }];

export default function Portal() {
  return useMatch('/portal/supplier') ? <SupplierPortalPage /> : <CustomerPortalPage />;
}
