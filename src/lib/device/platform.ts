type Bridge = { getPlatform?: () => string };

/** The phone system when the page runs inside the phone shell, which puts its bridge on the window. */
export function nativeAppPlatform(): 'ios' | 'android' | undefined {
  const platform = (globalThis as { Capacitor?: Bridge }).Capacitor?.getPlatform?.();
  return platform === 'ios' || platform === 'android' ? platform : undefined;
}

export const isIOSApp = () => nativeAppPlatform() === 'ios';
