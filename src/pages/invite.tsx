import { useEffect } from 'react';
import { useNavigate } from 'react-router';

export { ErrorBoundary } from './page-error';

/** An invitation without its token: the person can only sign in. */
export default function Invite() {
  const navigate = useNavigate();
  useEffect(() => void navigate('/login/', { replace: true }), [navigate]);
  return null;
}
