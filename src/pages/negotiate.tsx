import { NegotiatePage } from '../negotiation/page/NegotiatePage';
import { tokenPageMeta } from '../site-frame/TokenPage';

export { ErrorBoundary } from './page-error';

export const meta = tokenPageMeta;

export default NegotiatePage;
