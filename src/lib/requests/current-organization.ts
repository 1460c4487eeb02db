import { writeAddress } from '../address-bar';
import { readStored, writeStored } from '../device/stored';

export const ORG_HEADER = 'X-Organization-Id';
export const ORG_STORAGE_KEY = 'plovrin.organizationId';

const readId = (text: string | null) => {
  const id = Number(text);
  return Number.isSafeInteger(id) && id > 0 ? id : undefined;
};

/** This tab's organization. A new tab opens the one in which the person was last active on this device. */
export const getStoredOrganizationId = () =>
  readId(readStored(ORG_STORAGE_KEY, 'sessionStorage')) ?? readId(readStored(ORG_STORAGE_KEY));

export function keepInTab(id: number | undefined) {
  if (id) writeStored(ORG_STORAGE_KEY, String(id), 'sessionStorage');
}
function keepOnDevice(id: number | undefined) {
  if (id) writeStored(ORG_STORAGE_KEY, String(id));
}
export function setCurrentOrganizationId(id: number) {
  keepInTab(id);
  keepOnDevice(id);
}

export const clearTabOrganizationId = () => void writeStored(ORG_STORAGE_KEY, null, 'sessionStorage');
export function clearCurrentOrganizationId() {
  clearTabOrganizationId();
  writeStored(ORG_STORAGE_KEY, null);
}

/** The organization whose data this page shows. Null until the server has told which one that is. */
export type ShownOrganization = { id: number | undefined } | null;
let shown: ShownOrganization = null;
export const getShownOrganization = () => shown;
export function setShownOrganization(organization: ShownOrganization) {
  shown = organization;
  keepInTab(organization?.id);
}

/** The organization that this page works on, which every request names. */
export const getCurrentOrganizationId = () => (shown ? shown.id : getStoredOrganizationId());

if (typeof window !== 'undefined') {
  // Any use of this page counts, so that a link opened in a new tab shows the organization of the page it was on.
  for (const use of ['focus', 'pointerdown', 'keydown']) {
    window.addEventListener(use, () => keepOnDevice(shown?.id), true);
  }
  // Back can restore a page from the browser's cache after the person has chosen another organization in this tab.
  window.addEventListener('pageshow', ({ persisted }) => {
    if (persisted && getCurrentOrganizationId() !== getStoredOrganizationId()) window.location.reload();
  });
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
