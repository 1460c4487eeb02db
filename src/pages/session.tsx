import { Outlet } from 'react-router';
import { AuthProvider } from '../auth/AuthProvider';

export default function SessionPages() {
  return (
    <AuthProvider>
      <Outlet />
    </AuthProvider>
  );
}
