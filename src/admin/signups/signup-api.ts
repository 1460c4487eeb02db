/*
 * Reads early access signups, fetches the address of a photo and removes a signup.
 */
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { apiRemove } from '../../lib/requests/writes';
import { type Sparse, withDefaults } from '../../lib/sparse';

export type EarlyAccessSignup = {
  id: number;
  created_at: string | null;
  name?: string | null;
  company?: string | null;
  email: string;
  source: string | null;
  is_decision_maker?: boolean | null;
  interested_features?: string[] | null;
  notes?: string | null;
  has_photo: boolean;
  photo_url?: string | null;
  confirmation_sent_at?: string | null;
};

/**
 * A missing e-mail becomes an empty string, so the page can test and print it without a null
 * check.
 */
export const listSignups = async (getToken: TokenGetter) =>
  (await apiGet<Sparse<EarlyAccessSignup, 'email'>[]>('/early-access', getToken)).map((row) =>
    withDefaults(row, { email: '' }),
  );

export const getSignupPhotoUrl = async (id: number, getToken: TokenGetter) =>
  (await apiGet<{ url: string }>(`/early-access/${id}/photo`, getToken)).url;

/**
 * The last argument reads the list afresh and answers true as long as a signup with this id is
 * still in it.
 */
export const removeSignup = (id: number, getToken: TokenGetter) =>
  apiRemove(`/early-access/${id}`, getToken, async () => (await listSignups(getToken)).some((one) => one.id === id));
