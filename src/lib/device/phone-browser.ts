import { type PluginListenerHandle, registerPlugin } from '@capacitor/core';

type InAppBrowser = {
  open(options: { url: string }): Promise<void>;
  addListener(event: 'browserFinished', listener: () => void): Promise<PluginListenerHandle>;
};

/** The phone shell's in-app browser. */
export const Browser = registerPlugin<InAppBrowser>('Browser');
