/*
 * Reads and writes the app versions of the admin API. Each write also hands its helper a way to
 * read the current state back, built on `listAppVersions`, so those rows get the same defaults as
 * the listed ones.
 */
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { apiChange, apiCreate, apiRemove, rowOf } from '../../lib/requests/writes';
import { type Sparse, withDefaults } from '../../lib/sparse';

export type AppVersion = {
  id: number;
  platform: 'ios' | 'android';
  version: string;
  published: boolean;
  /** Only a published version can be forced. */
  force_update: boolean;
  notes: string | null;
  download_url: string | null;
  updated_at: string | null;
  updated_by_email?: string | null;
};
export type NewVersion = Pick<AppVersion, 'platform' | 'version' | 'notes' | 'download_url'>;
export type VersionFlags = Partial<Pick<AppVersion, 'published' | 'force_update'>>;

const VERSIONS = '/admin/app-versions';

const EMPTY = { version: '', published: false, force_update: false };

export const listAppVersions = async (getToken: TokenGetter) =>
  (await apiGet<Sparse<AppVersion, keyof typeof EMPTY>[]>(VERSIONS, getToken)).map((row) => withDefaults(row, EMPTY));

export const addAppVersion = (body: NewVersion, getToken: TokenGetter) =>
  apiCreate(VERSIONS, { ...body, published: false }, getToken, {
    // The new row has no known id yet, so platform and version identify it: iOS 1.4 and Android
    // 1.4 are different rows.
    read: () => listAppVersions(getToken),
    isLike: ({ platform, version }) => platform === body.platform && version === body.version,
    authorOf: ({ updated_by_email }) => updated_by_email,
  });

export const saveVersionFlags = (id: number, flags: VersionFlags, getToken: TokenGetter) =>
  apiChange('PATCH', `${VERSIONS}/${id}`, flags, getToken, {
    read: async () => rowOf(await listAppVersions(getToken), id),
  });

/**
 * The last argument tells whether the row is still listed.
 */
export const removeAppVersion = (id: number, getToken: TokenGetter) =>
  apiRemove(`${VERSIONS}/${id}`, getToken, async () => (await listAppVersions(getToken)).some((one) => one.id === id));
