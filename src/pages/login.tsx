export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: 'Sign in · Plovrin' }];

export default function Login() {
  return null;
}
