/*
 * Defines the shapes of push notices and makes the console's requests for them: history,
 * organization search, preview and send. Answers may leave out counts, and each function fills in
 * the defaults before returning, so the screens work with plain numbers.
 */
import { apiGet, apiPost, type TokenGetter } from '../../lib/requests/api';
import { apiCreate } from '../../lib/requests/writes';
import { type Sparse, withDefaults } from '../../lib/sparse';

export type PushPlatform = 'ios' | 'android' | 'browser';
/**
 * Both null and a missing platform are allowed, and describeDevices reads either as zero.
 */
export type DeviceCounts = Partial<Record<PushPlatform, number>> | null;
/**
 * The target decides which other field exists: an e-mail for a user, an id for an organization,
 * neither for everyone.
 */
export type Audience = { platforms: PushPlatform[] } & (
  | { target: 'user'; email: string }
  | { target: 'organization'; organization_id: number }
  | { target: 'everyone' }
);
type PushNotice = { title: string; body: string; url: string | null; with_bell: boolean };

export type PushPreview = {
  recipients: number;
  devices: DeviceCounts;
  opted_out: number;
  without_device: number;
  /** False in test mode, where pushes go to a test outbox. */
  real: boolean;
};
/**
 * The status is an open string, so code that reads it needs a branch for values it does not know.
 */
export type PushResult = { status: string; devices: DeviceCounts; failed: number };
export type PushRecord = PushResult & {
  id: number;
  created_at: string | null;
  title: string | null;
  body: string | null;
  target_type: Audience['target'];
  target_email?: string | null;
  target_organization_name?: string | null;
  with_bell: boolean;
};
export type FoundOrganization = { id: number; name: string | null; members: number };

type PushAnswer = Sparse<PushRecord, 'failed'>;
const pushOf = (answer: PushAnswer): PushRecord => withDefaults(answer, { failed: 0 });

/** Only a preview that says so is of test mode. */
const NO_COUNTS = { recipients: 0, opted_out: 0, without_device: 0, real: true };

export const listPushes = async (getToken: TokenGetter) =>
  (await apiGet<PushAnswer[]>('/admin/push', getToken)).map(pushOf);

export const searchOrganizations = async (text: string, getToken: TokenGetter) => {
  type Answer = Sparse<FoundOrganization, 'members'>[];
  // Encoding keeps the typed text one parameter: "A&B" is sent as "A%26B".
  const found = await apiGet<Answer>(`/admin/organizations?q=${encodeURIComponent(text)}`, getToken);
  return found.map((organization) => withDefaults(organization, { members: 0 }));
};

export const previewPush = async (audience: Audience, getToken: TokenGetter): Promise<PushPreview> =>
  withDefaults(
    await apiPost<Sparse<PushPreview, keyof typeof NO_COUNTS>>('/admin/push/preview', audience, getToken),
    NO_COUNTS,
  );

/** When the answer is lost, the history shows whether the notice went out. */
export const sendPush = async (audience: Audience, notice: PushNotice, getToken: TokenGetter): Promise<PushResult> => {
  // Audience and notice share no field name, so spreading them into one flat body overwrites
  // nothing.
  const answer = await apiCreate<PushAnswer>('/admin/push', { ...audience, ...notice }, getToken, {
    read: () => listPushes(getToken),
    // A record of the history matches when title, body and kind of target are all equal. The
    // comparison is exact, so the notice has to hold the same trimmed text that is sent.
    isLike: ({ title, body, target_type }) =>
      title === notice.title && body === notice.body && target_type === audience.target,
    shows: { with_bell: notice.with_bell, target_email: audience.target === 'user' ? audience.email : undefined },
  });
  return pushOf(answer);
};
