/** Fixed when the app is built. The Android release is the "android-temp" variant, which hides a group of features. */
export const BUILD_VARIANT = process.env.EXPO_PUBLIC_BUILD_VARIANT ?? '';
export const IS_ANDROID_TEMP = BUILD_VARIANT === 'android-temp';

/** The customer service's account, which notices name. */
export const CONTACT_WECHAT_ID = process.env.EXPO_PUBLIC_CONTACT_WECHAT_ID ?? 'quorvel-service';
export const CONTACT_EMAIL = process.env.EXPO_PUBLIC_CONTACT_EMAIL ?? 'service@quorvel.example';

/** A host whose official pages announcements name and the app doesn't open. */
export const OFFICIAL_LINK_SKIP_HOST = process.env.EXPO_PUBLIC_OFFICIAL_LINK_SKIP_HOST ?? '';
