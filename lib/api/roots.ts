/** In a browser the server that brought the page answers the calls too; a phone needs the address from its build. */
export const SITE_ORIGIN = (process.env.EXPO_PUBLIC_API_ORIGIN ?? globalThis.location?.origin ?? '').replace(
  /\/+$/,
  '',
);
export const API_BASE_URL = `${SITE_ORIGIN}/api/v1`;
export const WS_BASE_URL = API_BASE_URL.replace(/^http/, 'ws');

/** Shows the page that swaps between two saved sign-ins. */
export const DEBUG_ACCOUNT_SWITCH_ENABLED = process.env.EXPO_PUBLIC_ACCOUNT_SWITCH === 'true';

const documentHost = process.env.EXPO_PUBLIC_DOCUMENT_HOST ?? SITE_ORIGIN;
export const legalPages = {
  terms: { url: `${documentHost}/legal/terms-of-service.html`, name: '用户协议' },
  privacy: { url: `${documentHost}/legal/privacy-policy.html`, name: '隐私政策' },
};
