import { useNavigate, useRouteError } from 'react-router';
import { RouteErrorPage } from '../auth/error-screens';
import { forgetFailures } from '../kit/late';

/** Each page's own error boundary: the session around it lives on. */
export function ErrorBoundary() {
  const error = useRouteError();
  const navigate = useNavigate();
  const reset = () => {
    forgetFailures();
    const { pathname, search, hash } = window.location;
    void navigate(pathname + search + hash, { replace: true });
  };
  return <RouteErrorPage error={error} reset={reset} />;
}
