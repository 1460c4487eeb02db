/*
 * Names platforms and versions for the console, and checks the details of a new version.
 */
import type { AppVersion, NewVersion } from './app-version-api';

export const PLATFORM_OPTIONS = [
  { value: 'ios', label: 'iOS' },
  { value: 'android', label: 'Android' },
] as const;

/**
 * An id without an option is shown as it stands.
 */
export const platformLabel = (id: string) => PLATFORM_OPTIONS.find(({ value }) => value === id)?.label ?? id;

export const versionName = ({ platform, version }: AppVersion) => `${platformLabel(platform)} ${version}`;

/** Why a version can't be added, or null when it can. */
export function versionFault({ platform, version, download_url }: NewVersion) {
  if (!/^\d{1,5}(\.\d{1,5}){0,2}$/.test(version)) return 'Enter the version as numbers, such as 1.4 or 1.4.2.';
  // A link is checked on both platforms, but only Android requires one.
  if (download_url) return /^https:\/\/\S+$/.test(download_url) ? null : 'The download link must start with https://';
  return platform === 'android' ? 'An Android version needs the download link of its APK.' : null;
}
