import { useNavigate, useRouteError } from 'react-router';
import { RouteErrorPage } from '../auth/error-screens';
import { forgetFailures, isMissingCode } from '../kit/late';

/** The error boundary of each page. It sits inside the session's layout, so the session survives a page error. */
export function ErrorBoundary() {
  const error = useRouteError();
  const navigate = useNavigate();
  const reset = () => {
    // After a release, only a page loaded anew asks for files that the host still has.
    if (isMissingCode(error) && navigator.onLine) return window.location.reload();
    forgetFailures();
    const { pathname, search, hash } = window.location;
    void navigate(pathname + search + hash, { replace: true });
  };
  return <RouteErrorPage error={error} reset={reset} />;
}
