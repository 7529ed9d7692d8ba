/*
 * Builds the version text for display from the Expo config, falling back on what the installed app
 * reports.
 */
import { nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import Constants from 'expo-constants';

/** Which build of a version it is; the first that says something. */
export function getInternalBuildLabel() {
  const { extra, ios, android } = Constants.expoConfig ?? {};
  const known = [extra?.internalBuildVersion, nativeBuildVersion, ios?.buildNumber, android?.versionCode];
  // Blank labels are passed over, but a build number of 0 counts, since it is text by then.
  return known.map((label) => String(label ?? '').trim()).find(Boolean);
}

/** "1.0.0 (12)" */
export function getAppVersionDisplay() {
  const version = Constants.expoConfig?.version ?? nativeApplicationVersion;
  const build = getInternalBuildLabel();
  return version ? `${version}${build ? ` (${build})` : ''}` : '—';
}
