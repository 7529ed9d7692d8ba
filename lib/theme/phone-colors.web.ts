import type { colorPhone as colorNative } from './phone-colors';

/** So do the browser's scrollbars. */
export const colorPhone: typeof colorNative = (scheme) => {
  document.documentElement.style.colorScheme = scheme;
};
