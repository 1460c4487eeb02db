// All pages of the console share one route, because every route is listed in the script of every page.
import { Console } from '../admin/Console';
import { consoleMeta } from '../admin/console-pages';
import type { Route } from './+types/admin';

export { ErrorBoundary } from './page-error';

export const meta = ({ location }: Route.MetaArgs) => consoleMeta(location.pathname);

export default Console;
