export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: 'Plovrin' }];

export default function App() {
  return null;
}
