import { LoginPage } from '../auth/login/LoginPage';

export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: 'Sign in · Plovrin' }];

export default LoginPage;
