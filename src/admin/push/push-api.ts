import { apiGet, apiPost, type TokenGetter } from '../../lib/requests/api';
import { apiCreate } from '../../lib/requests/writes';

export type PushPlatform = 'ios' | 'android' | 'browser';
export type DeviceCounts = Partial<Record<PushPlatform, number>> | null;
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
export type PushResult = { status: string; devices: DeviceCounts; failed: number };
export type PushRecord = PushResult & {
  id: number;
  created_at: string;
  title: string | null;
  body: string | null;
  target_type: Audience['target'];
  target_email?: string | null;
  target_organization_name?: string | null;
  with_bell: boolean;
};
export type FoundOrganization = { id: number; name: string | null; members: number };

export const listPushes = (getToken: TokenGetter) => apiGet<PushRecord[]>('/admin/push', getToken);

export const searchOrganizations = (text: string, getToken: TokenGetter) =>
  apiGet<FoundOrganization[]>(`/admin/organizations?q=${encodeURIComponent(text)}`, getToken);

export const previewPush = (audience: Audience, getToken: TokenGetter) =>
  apiPost<PushPreview>('/admin/push/preview', audience, getToken);

/** When the answer is lost, the history shows whether the notice went out. */
export const sendPush = (audience: Audience, notice: PushNotice, getToken: TokenGetter): Promise<PushResult> =>
  apiCreate('/admin/push', { ...audience, ...notice }, getToken, {
    read: () => listPushes(getToken),
    isLike: ({ title, body, target_type }) =>
      title === notice.title && body === notice.body && target_type === audience.target,
    shows: { with_bell: notice.with_bell, target_email: audience.target === 'user' ? audience.email : undefined },
  });
