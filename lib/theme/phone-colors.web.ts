import type { colorPhone as colorNative } from './phone-colors';

/** So do the browser's scrollbars. A day is what it begins with: said again, it would style the whole page anew. */
export const colorPhone: typeof colorNative = (scheme) => {
  document.documentElement.style.colorScheme = scheme === 'dark' ? scheme : '';
};
