import { capitalised } from '../../lib/formats/names';
import type { TokenGetter } from '../../lib/requests/api';
import { extractOrganization, type OrganizationProfile } from '../../lib/requests/organization-api';
import { wait } from '../../lib/wait';
import type { Message } from './MessageModal';
import { ADDRESS_REFUSED, isAddressRefused, NOT_FETCHED } from './organization-fields';

const GUESS_MS = 700;

/** A square logo with one letter. The letter is typed by a person, so it goes in as a character reference. */
function letterLogo(name: string) {
  const letter = name.codePointAt(0);
  const text = `<text x="64" y="86" text-anchor="middle" font-family="serif" font-size="64" fill="#fff">${letter ? `&#${letter};` : ''}</text>`;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="128" height="128" viewBox="0 0 128 128"><rect width="128" height="128" rx="24" fill="#1f3a8a"/>${text}</svg>`;
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}

function industryOf(label: string) {
  if (/tech|soft|cloud|data|ai/.test(label)) return 'Technology';
  return /retail|shop|store/.test(label) ? 'Retail' : 'Professional services';
}

/** Makes up a profile from a web address, for the sample workspace. */
export function guessOrganization(typed: string) {
  const text = typed.trim();
  const domain = text
    .replace(/^https?:\/\//i, '')
    .replace(/\/.*/s, '')
    .toLowerCase()
    .replace(/^www\./, '');
  const label = domain.split('.')[0] || 'company';
  const words = label.split(/[-_]/).filter(Boolean).map(capitalised).join(' ');
  return {
    name: /\b(inc|llc|ltd|corp|co)\b/i.test(words) ? words : `${words} Inc`,
    website: /^http/i.test(text) ? text.replace(/\/$/, '') : `https://${domain}`,
    email: `hello@${domain}`,
    industry: industryOf(label),
    phone: '+1 (415) 555-0134',
    addressLine1: '210 Alder Street',
    addressLine2: 'Floor 4',
    city: 'Oakland',
    state: 'CA',
    postalCode: '94607',
    country: 'US',
    timezone: 'Pacific Time (GMT-8)',
    logoUrl: letterLogo(words),
  };
}

/** Without `profile`, there is nothing to review: the address was refused. */
type Extraction = {
  profile?: OrganizationProfile;
  /** The organization as it is stored after the reading, if the server was reached. */
  stored?: OrganizationProfile;
  summary?: string[];
  message?: Message;
};

/** Reads a company's details from its website. Never rejects. */
export async function extractOrganizationDetails(
  typed: string,
  edited: OrganizationProfile,
  getToken?: TokenGetter,
): Promise<Extraction> {
  if (!getToken) {
    await wait(GUESS_MS);
    const guess = guessOrganization(typed);
    const summary = [
      `Company ${guess.name}`,
      `Website ${guess.website}`,
      `Email ${guess.email}`,
      'Phone + address guessed from public listings (demo)',
      'Logo placeholder generated',
    ];
    return { profile: { ...edited, ...guess }, summary };
  }
  const byHand = (website?: string) => ({
    profile: { ...edited, website: website || typed.trim() || edited.website },
    message: NOT_FETCHED,
  });
  try {
    const { found, stored, hasFailed } = await extractOrganization(typed, getToken);
    if (hasFailed) return { ...byHand(found.website), stored };
    return { profile: { ...stored, ...found, website: found.website || typed }, stored };
  } catch (failure) {
    return isAddressRefused(failure) ? { message: ADDRESS_REFUSED } : byHand();
  }
}
