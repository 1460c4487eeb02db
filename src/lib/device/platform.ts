type Bridge = { getPlatform?: () => string };

/** The phone's operating system when the page runs inside the native app, or undefined in a browser. */
export function nativeAppPlatform(): 'ios' | 'android' | undefined {
  const platform = (globalThis as { Capacitor?: Bridge }).Capacitor?.getPlatform?.();
  return platform === 'ios' || platform === 'android' ? platform : undefined;
}

export const isIOSApp = () => nativeAppPlatform() === 'ios';
