import { useEffect } from 'react';
import { ADDRESS_CHANGED, placeInHistory } from '../../lib/address-bar';
import { isAnythingAtStake } from '../../lib/leaving';
import {
  getCurrentOrganizationId,
  getStoredOrganizationId,
  ORG_STORAGE_KEY,
} from '../../lib/requests/current-organization';

const reload = () => window.location.reload();
const isOutdated = () => getCurrentOrganizationId() !== getStoredOrganizationId();

/**
 * Reloads the page after another tab has selected another organization, but only when the person goes on to another
 * page: a reload takes away what is being typed, and until then every request names the organization that is shown.
 */
export function useOneOrganization() {
  useEffect(() => {
    let waitsAt: { place?: number } | undefined;
    const onStorage = ({ key }: StorageEvent) => {
      if (key === ORG_STORAGE_KEY) waitsAt = { place: placeInHistory() };
    };
    const onAddress = () => {
      if (!waitsAt || waitsAt.place === placeInHistory() || !isOutdated()) return;
      // The screen goes first, with what the person has just agreed to leave. Whatever else is typed waits on this page.
      setTimeout(() => {
        if (!isAnythingAtStake()) reload();
      });
    };
    // Back can restore this page from the browser's cache after the organization has changed.
    const onPageShow = ({ persisted }: PageTransitionEvent) => {
      if (persisted && isOutdated()) reload();
    };
    window.addEventListener('storage', onStorage);
    window.addEventListener(ADDRESS_CHANGED, onAddress);
    window.addEventListener('popstate', onAddress);
    window.addEventListener('pageshow', onPageShow);
    return () => {
      window.removeEventListener('storage', onStorage);
      window.removeEventListener(ADDRESS_CHANGED, onAddress);
      window.removeEventListener('popstate', onAddress);
      window.removeEventListener('pageshow', onPageShow);
    };
  }, []);
}
