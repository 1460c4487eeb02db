import { useEffect } from 'react';
import {
  getCurrentOrganizationId,
  getStoredOrganizationId,
  ORG_STORAGE_KEY,
} from '../../lib/requests/current-organization';

/** Reloads the page when another organization has been selected, because all that the page shows belongs to the old one. */
export function useOneOrganization() {
  useEffect(() => {
    const onStorage = ({ key, oldValue, newValue }: StorageEvent) => {
      if (key === ORG_STORAGE_KEY && newValue !== oldValue) window.location.reload();
    };
    // Back can restore this page from the browser's cache after the organization has changed.
    const onPageShow = ({ persisted }: PageTransitionEvent) => {
      if (persisted && getCurrentOrganizationId() !== getStoredOrganizationId()) window.location.reload();
    };
    window.addEventListener('storage', onStorage);
    window.addEventListener('pageshow', onPageShow);
    return () => {
      window.removeEventListener('storage', onStorage);
      window.removeEventListener('pageshow', onPageShow);
    };
  }, []);
}
