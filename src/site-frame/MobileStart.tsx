import { useEffect } from 'react';
import { useNavigate } from 'react-router';

/** The front page of the phone app. It gives way to the workspace and leaves no entry in the history. */
export function MobileStart() {
  const navigate = useNavigate();
  useEffect(() => void navigate('/app/', { replace: true }), [navigate]);
  return <div className="min-h-dvh bg-white" />;
}
