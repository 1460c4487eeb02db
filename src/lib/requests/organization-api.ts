import { apiGet, apiGetQuietly, apiPost, type TokenGetter } from './api';
import { getCurrentOrganizationId } from './current-organization';
import { apiChange, apiCreate, apiRemove } from './writes';

/** The current organization in the form that screens use. */
export type OrganizationProfile = {
  name?: string;
  website?: string;
  industry?: string;
  timezone?: string;
  phone?: string;
  email?: string;
  logoUrl: string;
  addressLine1?: string;
  addressLine2?: string;
  city?: string;
  state?: string;
  postalCode?: string;
  country?: string;
  onboardingCompleted?: boolean;
  /** The value "fetch_failed" means that the server could not read the website. */
  extractStatus?: string;
};

export type OrganizationRecord = Partial<
  Record<
    | 'name'
    | 'website'
    | 'industry'
    | 'timezone'
    | 'phone'
    | 'email'
    | 'logo_url'
    | 'address'
    | 'address_line1'
    | 'address_line2'
    | 'city'
    | 'state'
    | 'postal_code'
    | 'country'
    | 'extract_status',
    string | null
  >
> & { onboarding_completed?: boolean };

const joined = (parts: (string | null | undefined)[], separator: string) => parts.filter(Boolean).join(separator);

/** An old record has only the one-line address. A line that just repeats the other fields holds no street. */
function streetOf({ address, address_line1, address_line2, city, state, postal_code, country }: OrganizationRecord) {
  const rest = joined([address_line2, joined([city, state, postal_code], ' '), country], ', ');
  return address_line1 || (address === rest ? '' : (address ?? undefined));
}

const toOrganizationProfile = (record: OrganizationRecord): OrganizationProfile => ({
  name: record.name ?? undefined,
  website: record.website ?? undefined,
  industry: record.industry ?? undefined,
  timezone: record.timezone ?? undefined,
  phone: record.phone ?? undefined,
  email: record.email ?? undefined,
  logoUrl: record.logo_url ?? '',
  addressLine1: streetOf(record),
  addressLine2: record.address_line2 ?? undefined,
  city: record.city ?? undefined,
  state: record.state ?? undefined,
  postalCode: record.postal_code ?? undefined,
  country: record.country ?? undefined,
  onboardingCompleted: record.onboarding_completed,
  extractStatus: record.extract_status ?? undefined,
});

export type OrganizationChanges = Partial<ReturnType<typeof toApiPatch>>;

/** The PATCH body that saves a whole profile. */
export function toApiPatch(profile: OrganizationProfile) {
  const { name, website, industry, timezone, addressLine1, addressLine2, city, state, postalCode, country } = profile;
  return {
    name,
    website,
    industry,
    timezone,
    address: joined([addressLine1, addressLine2, joined([city, state, postalCode], ' '), country], ', '),
    logo_url: profile.logoUrl || null,
    phone: profile.phone ?? '',
    email: profile.email ?? '',
    address_line1: addressLine1 ?? '',
    address_line2: addressLine2 ?? '',
    city: city ?? '',
    state: state ?? '',
    postal_code: postalCode ?? '',
    country: country ?? '',
    onboarding_completed: profile.onboardingCompleted ?? false,
  };
}

const ADDRESS_KEYS = ['address_line1', 'address_line2', 'city', 'state', 'postal_code', 'country'];

/** The PATCH body with what differs from the stored profile. An address is saved as a whole. */
export function toApiChanges(profile: OrganizationProfile, stored: OrganizationProfile): OrganizationChanges {
  const before = new Map<string, unknown>(Object.entries(toApiPatch(stored)));
  const body = Object.entries(toApiPatch(profile));
  const changed = body.filter(([key, value]) => (value ?? '') !== (before.get(key) ?? '')).map(([key]) => key);
  const sent = ['onboarding_completed', ...changed, ...(changed.includes('address') ? ADDRESS_KEYS : [])];
  return Object.fromEntries(body.filter(([key]) => sent.includes(key)));
}

const readRecord = (getToken: TokenGetter) => apiGet<OrganizationRecord>('/organization', getToken);

export const getOrganization = async (getToken: TokenGetter) => toOrganizationProfile(await readRecord(getToken));
export const patchOrganization = async (body: OrganizationChanges, getToken: TokenGetter) =>
  toOrganizationProfile(
    await apiChange('PATCH', '/organization', body, getToken, { read: () => readRecord(getToken) }),
  );

/** The query of a signed address changes with every read. */
export const isSameFile = (url: string, other: string) => url.split('?')[0] === other.split('?')[0];

const ADDRESS_FIELDS = ['addressLine1', 'addressLine2', 'city', 'state', 'postalCode', 'country'];

/**
 * Reads what a website tells of the company. `stored` is read after it, because a server may store what it has found.
 * An address with a street replaces the whole address, or the old suite or state would stay in it.
 */
export async function extractOrganization(website: string, getToken: TokenGetter) {
  const record = await apiPost<OrganizationRecord>('/organization/extract', { website }, getToken);
  const stored = await getOrganization(getToken);
  const { extractStatus, onboardingCompleted, logoUrl, ...texts } = toOrganizationProfile(record);
  const found: Partial<OrganizationProfile> = Object.fromEntries(
    Object.entries(texts).filter(([field, text]) => text || (texts.addressLine1 && ADDRESS_FIELDS.includes(field))),
  );
  if (logoUrl && !isSameFile(logoUrl, stored.logoUrl)) found.logoUrl = logoUrl;
  return { found, stored, hasFailed: extractStatus === 'fetch_failed' };
}

/** Sets an uploaded file as the logo. The record names no file: a lost answer shows by an address other than `oldUrl`. */
export async function setOrganizationLogo(fileId: number, oldUrl: string, getToken: TokenGetter) {
  const saved = await apiChange('POST', '/organization/logo', { file_id: fileId }, getToken, {
    read: () => readRecord(getToken),
    isDone: ({ logo_url }) => Boolean(logo_url && !isSameFile(logo_url, oldUrl)),
  });
  return toOrganizationProfile(saved);
}
export async function removeOrganizationLogo(getToken: TokenGetter) {
  await apiRemove('/organization/logo', getToken, async () => Boolean((await readRecord(getToken)).logo_url));
  return getOrganization(getToken);
}

/** The organizations of the signed-in person. */
const listOwn = async (getToken: TokenGetter) =>
  (await apiGetQuietly<{ organizations: { id: number; name: string | null }[] | null }>('/me', getToken))
    .organizations ?? [];

export const foundOrganization = (name: string, getToken: TokenGetter) =>
  apiCreate('/organizations', { name }, getToken, {
    read: () => listOwn(getToken),
    isLike: (row) => row.name === name,
  });
export function deleteOrganization(getToken: TokenGetter) {
  const id = getCurrentOrganizationId();
  const isThere = async () => !id || (await listOwn(getToken)).some((row) => row.id === id);
  return apiRemove('/organization', getToken, isThere);
}
