/** Every build setting, as the build hands it in: always text, absent or empty when it is not set. */
interface ImportMetaEnv {
  readonly [setting: `PLOVRIN_${string}`]: string | undefined;
}
