import * as Updates from 'expo-updates';

/** Downloads the newest version, where there is one. Answers null in a build that takes none from outside. */
export async function fetchUpdate() {
  if (!Updates.isEnabled) return null;
  const { isAvailable } = await Updates.checkForUpdateAsync();
  if (isAvailable) await Updates.fetchUpdateAsync();
  return isAvailable;
}

export const restart = () => Updates.reloadAsync();
