import { useEffect } from 'react';
import { useNavigate } from 'react-router';

export { ErrorBoundary } from './page-error';

/** An invitation URL without a token redirects to the login page. */
export default function Invite() {
  const navigate = useNavigate();
  useEffect(() => void navigate('/login/', { replace: true }), [navigate]);
  return null;
}
