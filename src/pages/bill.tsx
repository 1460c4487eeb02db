import { BillLinkPage } from '../bill-link/BillLinkPage';
import { tokenPageMeta } from '../site-frame/TokenPage';

export { ErrorBoundary } from './page-error';

export const meta = tokenPageMeta;

export default BillLinkPage;
