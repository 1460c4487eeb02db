import { writeAddress } from '../address-bar';
import { readStored, writeStored } from '../device/stored';

export const ORG_HEADER = 'X-Organization-Id';
export const ORG_STORAGE_KEY = 'plovrin.organizationId';

const readId = (text: string | null) => {
  const id = Number(text);
  return Number.isSafeInteger(id) && id > 0 ? id : undefined;
};

/** The organization that was last selected on this device. All tabs share it, and the next page load opens it. */
export const getStoredOrganizationId = () => readId(readStored(ORG_STORAGE_KEY));
export const setCurrentOrganizationId = (id: number) => void writeStored(ORG_STORAGE_KEY, String(id));
export const clearCurrentOrganizationId = () => void writeStored(ORG_STORAGE_KEY, null);

/** The organization whose data this page shows. Null until the server has told which one that is. */
export type ShownOrganization = { id: number | undefined } | null;
let shown: ShownOrganization = null;
export const getShownOrganization = () => shown;
export function setShownOrganization(organization: ShownOrganization) {
  shown = organization;
}

/**
 * The organization that this page works on, which every request names. Another one may have been selected since the
 * page was loaded: its data must not be changed from a page that shows the first one's.
 */
export const getCurrentOrganizationId = () => (shown ? shown.id : getStoredOrganizationId());

const LEFT_KEY = 'plovrin.leftOrganization';

/** Called before this tab leaves for another site, such as Stripe's: the way back must not end in another organization. */
export const rememberLeftOrganization = () =>
  void writeStored(LEFT_KEY, String(getCurrentOrganizationId()), 'sessionStorage');

// Read once, so that only the next page load of this tab goes by it.
const left = readId(readStored(LEFT_KEY, 'sessionStorage'));
writeStored(LEFT_KEY, null, 'sessionStorage');

/** Shows the organization from which this tab had left. It is not stored, because other tabs may be on another one. */
export function returnToLeftOrganization() {
  if (left) setShownOrganization({ id: left });
}

export const organizationIdFromSearch = (search: string) => readId(new URLSearchParams(search).get('org'));
export const appPathForOrganization = (id: number) => `/app?org=${id}`;

/** Removes the `org` parameter from the URL without adding a history entry. */
export function stripOrganizationFromUrl() {
  try {
    const { pathname, search, hash } = window.location;
    const query = new URLSearchParams(search);
    if (!query.has('org')) return;
    query.delete('org');
    const rest = query.toString();
    writeAddress(`${pathname}${rest && `?${rest}`}${hash}`, 'replace');
  } catch {
    // If the URL can't be rewritten, the parameter stays, which is harmless.
  }
}
