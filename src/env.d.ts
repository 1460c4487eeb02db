/** The build settings. Each is a string, and is absent or empty when not set. */
interface ImportMetaEnv {
  readonly [setting: `PLOVRIN_${string}`]: string | undefined;
}
