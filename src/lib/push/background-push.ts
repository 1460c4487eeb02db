import { nativeAppPlatform } from '../device/platform';
import { readStored, writeStored } from '../device/stored';

/**
 * Raised on the window once an Android phone is set up for push, which its manufacturer may block in the background.
 */
export const BACKGROUND_PUSH_HINT_EVENT = 'plovrin:background-push-hint';
const SEEN_KEY = 'plovrin.backgroundPushHintSeen';

export type BackgroundHint = { brand: string; steps: string[] };

/** Manufacturers whose phones stop background apps, with the steps that exempt this app. */
const OEM_BACKGROUND_HINTS: (BackgroundHint & { makers: string[] })[] = [
  {
    makers: ['vivo', 'iqoo'],
    brand: 'vivo',
    steps: [
      'Turn on Auto-start for Plovrin: Settings → Apps & permissions → Permission management → Auto-start.',
      'Allow high background power use: Settings → Battery → Background power consumption → Plovrin.',
    ],
  },
  {
    makers: ['xiaomi', 'redmi', 'poco'],
    brand: 'Xiaomi',
    steps: [
      'Turn on Autostart: Settings → Apps → Manage apps → Plovrin → Autostart.',
      'On the same page, set Battery saver to No restrictions.',
    ],
  },
  {
    makers: ['oppo', 'realme', 'oneplus'],
    brand: 'OPPO',
    steps: [
      'Turn on Auto launch: Settings → Apps → Auto launch → Plovrin.',
      'Allow background activity: Settings → Battery → Plovrin → Allow background activity.',
    ],
  },
  {
    makers: ['huawei', 'honor'],
    brand: 'Huawei',
    steps: [
      'Settings → Battery → App launch → Plovrin: switch to Manage manually, then turn on Auto-launch, Secondary launch and Run in background.',
    ],
  },
  {
    makers: ['meizu'],
    brand: 'Meizu',
    steps: ['Allow Plovrin to run in the background: Settings → Apps → Plovrin → Background management.'],
  },
];

let isReady = false;

export function announceBackgroundPushReady() {
  isReady = true;
  if (isBackgroundHintDue()) window.dispatchEvent(new Event(BACKGROUND_PUSH_HINT_EVENT));
}

/** Whether the phone is set up for push, and nobody has pressed "Done" in the hint yet. */
export const isBackgroundHintDue = () => isReady && readStored(SEEN_KEY) !== '1';

export const markBackgroundHintSeen = () => void writeStored(SEEN_KEY, '1');

/** The steps this phone needs to receive push notifications while the app is closed, if any. */
export async function deviceBackgroundHint(): Promise<BackgroundHint | undefined> {
  if (nativeAppPlatform() !== 'android') return;
  const { Device } = await import('@capacitor/device');
  const { manufacturer } = await Device.getInfo();
  return OEM_BACKGROUND_HINTS.find(({ makers }) => makers.includes(manufacturer.trim().toLowerCase()));
}

/** Opens this app's page in the phone's settings. */
export async function openAppSettings(): Promise<void> {
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings');
  await NativeSettings.open({ optionAndroid: AndroidSettings.ApplicationDetails, optionIOS: IOSSettings.App });
}
