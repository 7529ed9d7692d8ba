/**
 * Reads without a promise: null means nothing is stored under the key, undefined that reading
 * threw.
 */
export function readAtOnce(key: string) {
  try {
    return window.localStorage.getItem(key);
  } catch {
    return undefined;
  }
}
