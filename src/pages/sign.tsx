import { SigningPage } from '../esign/signing/SigningPage';
import { tokenPageMeta } from '../site-frame/TokenPage';

export { ErrorBoundary } from './page-error';

export const meta = tokenPageMeta;

export default SigningPage;
