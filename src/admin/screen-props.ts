import type { TokenGetter } from '../lib/requests/api';

/** What the gate hands to every screen of the console. */
export type ScreenProps = {
  getToken: TokenGetter;
  /** Wraps a screen's own loading. When the server answers 403, the gate takes the screen away. */
  guarded: <T>(loading: Promise<T>) => Promise<T>;
};
