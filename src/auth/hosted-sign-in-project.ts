import { _components, type FirebaseApp, initializeApp } from 'firebase/app';
import { isMobileBuild, SIGN_IN_CONFIG } from '../lib/build-settings';

declare module 'firebase/app' {
  /** The parts that each new project gets, by their names. */
  const _components: Map<string, unknown>;
}

/**
 * Opens the project of the sign-in service. In Safari, a page may wait for a database for ever, so on the web nobody's
 * sign-in may need one. The library's "heartbeat" does: it notes there when it was used, and each request waits for that.
 */
export function openProject(name?: string): FirebaseApp {
  if (!isMobileBuild) _components.delete('heartbeat');
  return initializeApp(SIGN_IN_CONFIG, name);
}
