import { ChangelogPage } from '../admin/changelog/ChangelogPage';

export { ErrorBoundary } from './page-error';

export const meta = () => [{ title: 'Changelog — Plovrin' }];

export default ChangelogPage;
